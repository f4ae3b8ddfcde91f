/*
 * Checks that the director shares textures whose rotations are nearly equal: 0.0000005 degrees
 * apart is one texture, 0.00001 apart is two. A rotation replaces the earlier one, so 0 leads back
 * to plain.
 */
#include "display/state.h"
#include "fixture.h"

TEST_F(DisplayTest, NearlyEqualTexturesAreOne)
{
    ZenTexture* plain = director->defaultTexture();
    ZenTexture* turned = director->textureRotation(plain, 30.5);
    EXPECT_NE(turned, plain);
    EXPECT_EQ(director->textureRotation(plain, 30.5000005), turned);
    EXPECT_NE(director->textureRotation(plain, 30.50001), turned);
    EXPECT_EQ(director->textureRotation(turned, 0), plain);
    EXPECT_EQ(director->textureRotation(plain, 1e300), director->textureRotation(turned, 1e300));

    const unsigned long count = director->state().textures.count();
    // Nobody else uses turned, so this release removes it from the table.
    turned->use();
    turned->release();
    EXPECT_EQ(director->state().textures.count(), count - 1);
    EXPECT_EQ(director->textureRotation(plain, 30.5)->rotation(), 30.5);
}
