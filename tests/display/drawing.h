/*
 * Gives drawing tests a way to compare pixels as text: they draw with paint() into a bitmap from
 * black(), turn it into letters with picture() and compare that with rows().
 */
#pragma once

#include "fixture.h"

#include "display/pixels.h"

#include <zen/color.h>
#include <zen/makeup.h>

#include <initializer_list>
#include <memory>
#include <string>

// Draws into bitmaps, and sees them as text: a line for each row, the first letter of its colour for each pixel and a
// dot for black.
class DrawingTest : public DisplayTest {
protected:
    ZenMakeUp* paint(const char* color)
    {
        return director->makeUpForeground(director->defaultMakeUp(), director->color(color, 0));
    }

    std::unique_ptr<ZenBitmap> black(unsigned long width, unsigned long height)
    {
        // A new pixmap has undefined contents, so it is painted before anyone looks at it.
        auto bitmap = std::make_unique<ZenBitmap>(director->rootCanvas(), width, height, director->depth());
        bitmap->rectangle(paint("black"), Zen2dRect(0, 0, width, height), 1, nullptr);
        return bitmap;
    }

    static std::string picture(const ZenCanvas& canvas)
    {
        return picture(canvas, Zen2dRect(0, 0, canvas.width(), canvas.height()));
    }

    static std::string picture(const ZenCanvas& canvas, const Zen2dRect& part)
    {
        const ZenPixels pixels(canvas, part);
        if (!pixels)
            return "unreadable";
        std::string text;
        for (unsigned int y = 0; y < part.h; ++y) {
            for (unsigned int x = 0; x < part.w; ++x) {
                unsigned char red, green, blue;
                pixels.rgb(x, y, red, green, blue);
                // Every component above 0 counts as full. Red and green without blue give 4 + 2 =
                // 6, the letter y; a dark grey reads as w, like white.
                text += ".bgcrmyw"[(red ? 4 : 0) + (green ? 2 : 0) + (blue ? 1 : 0)];
            }
            text += '\n';
        }
        return text;
    }

    // Ends each row with a line break, the last one too, just as picture() does.
    static std::string rows(std::initializer_list<const char*> rows)
    {
        std::string text;
        for (const char* row : rows)
            text.append(row) += '\n';
        return text;
    }
};
