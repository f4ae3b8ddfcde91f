/*
 * Checks which settings each kind of light keeps and that copy() carries them over. All kinds get
 * the same values through the base class, and the copy is compared with what its kind can hold.
 */
#include <zen/light.h>

#include <gtest/gtest.h>

#include <memory>

TEST(Light, EveryKindTakesWhatItHoldsAndIsCopiedWithIt)
{
    const Zen3dPoint place(1, 2, 3);
    const Zen3dVector way(4, 5, 6);
    struct {
        const char* name;
        std::unique_ptr<ZenLight> light;
        bool hasPosition, hasDirection, isSpot;
    } kinds[] = {
        {"PointLight", std::make_unique<ZenPointLight>(ZenRGB(), 0.0f, Zen3dPoint()), true, false, false},
        {"DirectionalLight", std::make_unique<ZenDirectionalLight>(ZenRGB(), 0.0f, Zen3dVector()), false, true, false},
        {"SpotLight", std::make_unique<ZenSpotLight>(ZenRGB(), 0.0f, Zen3dPoint(), Zen3dVector(), 0.0f, 0.0), true,
         true, true},
    };
    for (const auto& [name, light, hasPosition, hasDirection, isSpot] : kinds) {
        light->color(ZenRGB(0.1f, 0.2f, 0.3f));
        light->intensity(0.5f);
        light->position(place);
        light->direction(way);
        light->concentration(7);
        light->cutOff(30);
        light->fixed(0);
        const std::unique_ptr<ZenLight> copy(light->copy());
        ASSERT_TRUE(copy) << name;
        EXPECT_STREQ(copy->className(), name);
        EXPECT_EQ(copy->color(), ZenRGB(0.1f, 0.2f, 0.3f)) << name;
        EXPECT_EQ(copy->intensity(), 0.5f) << name;
        // Comparing with the flag checks both ways: a light with a position must have taken it,
        // and one without must have ignored it.
        EXPECT_EQ(copy->position() == place, hasPosition) << name;
        EXPECT_EQ(copy->direction() == way, hasDirection) << name;
        // Lights other than spots ignore the 7 and the 30 and answer 0 and 180.
        EXPECT_EQ(copy->concentration(), isSpot ? 7 : 0) << name;
        EXPECT_EQ(copy->cutOff(), isSpot ? 30 : 180) << name;
        EXPECT_FALSE(copy->fixed()) << name;
    }
    // The base class has no kind to copy, so it gives null.
    EXPECT_FALSE(ZenLight(ZenRGB(), 1).copy());
}
