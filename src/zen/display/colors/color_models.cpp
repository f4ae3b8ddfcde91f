// Converts colours between red, green and blue and the models HSV and HLS.

#include "display/colors/channels.h"

#include <zen/color.h>
#include <zen/director.h>
#include <zen/report.h>

#include <algorithm>
#include <cmath>

namespace {

// Brings an angle into the range from 0 to 360 degrees. Infinity and NaN become 0.
float withinTurn(float degrees)
{
    // The remainder keeps the sign of the angle: -120 stays -120 and becomes 240 below, while 480
    // becomes 120.
    const float rest = std::fmod(degrees, 360.0f);
    if (!std::isfinite(rest))
        return 0;
    return rest < 0 ? rest + 360 : rest;
}

// The value of a channel at an angle of the colour circle. `least` and `most` are the colour's smallest and largest
// channel.
float level(float least, float most, float degrees)
{
    // The channel rises up to 60 degrees, stays at `most` up to 180, falls until 240 and then
    // stays at `least`. Between 0.2 and 0.8, both 30 and 210 degrees give 0.5.
    degrees = withinTurn(degrees);
    if (degrees < 60)
        return least + (most - least) * degrees / 60;
    if (degrees < 180)
        return most;
    if (degrees < 240)
        return least + (most - least) * (240 - degrees) / 60;
    return least;
}

} // namespace

// The hue is in degrees, the other two results lie between 0 and 1.
void ZenRGBToHSV(float red, float green, float blue, float& hue, float& saturation, float& value)
{
    red = ZenLimitChannel(red);
    green = ZenLimitChannel(green);
    blue = ZenLimitChannel(blue);
    const float most = std::max({red, green, blue}), least = std::min({red, green, blue}), range = most - least;
    value = most;
    saturation = most == 0 ? 0 : range / most;
    // Black and greys have no hue. Returning here also avoids the division by a range of 0 below.
    if (saturation == 0) {
        hue = 0;
        return;
    }
    // The largest channel selects a third of the circle, and the other two shift the hue by up to
    // one sixth either way. Orange, {1, 0.5, 0}, gives 0.5 and so 30 degrees.
    if (red == most)
        hue = (green - blue) / range;
    else if (green == most)
        hue = 2 + (blue - red) / range;
    else
        hue = 4 + (red - green) / range;
    hue *= 60;
    // Red with more blue than green comes out negative: {1, 0, 0.5} gives -30, which becomes 330.
    if (hue < 0)
        hue += 360;
}

void ZenHSVToRGB(float hue, float saturation, float value, float& red, float& green, float& blue)
{
    saturation = ZenLimitChannel(saturation);
    value = ZenLimitChannel(value);
    if (saturation == 0) {
        red = green = blue = value;
        return;
    }
    // Hue 30 with full saturation and value gives sector 0 and fraction 0.5, so p = 0, t = 0.5 and
    // the colour is {1, 0.5, 0}.
    const float sixth = withinTurn(hue) / 60;
    const int sector = static_cast<int>(sixth);
    const float fraction = sixth - static_cast<float>(sector);
    const float p = value * (1 - saturation), q = value * (1 - saturation * fraction),
                t = value * (1 - saturation * (1 - fraction));
    // In each sector one channel is at `value` and one at p. The third rises as t in even sectors
    // and falls as q in odd ones.
    const ZenRGB sectors[] = {{value, t, p}, {q, value, p}, {p, value, t}, {p, q, value}, {t, p, value}, {value, p, q}};
    // 360 degrees give sector 6 with fraction 0, which must be the same as sector 0.
    const ZenRGB& rgb = sectors[sector % 6];
    red = rgb.red;
    green = rgb.green;
    blue = rgb.blue;
}

// Unlike in ZenRGBToHSV(), the hue is a fraction of the full circle, from 0 to 1.
void ZenRGBToHLS(float red, float green, float blue, float& hue, float& lightness, float& saturation)
{
    red = ZenLimitChannel(red);
    green = ZenLimitChannel(green);
    blue = ZenLimitChannel(blue);
    const float most = std::max({red, green, blue}), least = std::min({red, green, blue}), range = most - least;
    lightness = (most + least) / 2;
    if (range == 0) {
        saturation = hue = 0;
        return;
    }
    // Neither divisor can be 0, since the channels differ. For {1, 0.5, 0.5} the lightness is 0.75
    // and the saturation 0.5 / 0.5 = 1.
    saturation = lightness <= 0.5f ? range / (most + least) : range / (2 - most - least);
    // `most` cancels out, so apart from rounding this is the same hue as in ZenRGBToHSV().
    if (red == most)
        hue = (most - blue) / range - (most - green) / range;
    else if (green == most)
        hue = 2 + (most - red) / range - (most - blue) / range;
    else
        hue = 4 + (most - green) / range - (most - red) / range;
    hue *= 60;
    if (hue < 0)
        hue += 360;
    hue /= 360;
}

void ZenHLSToRGB(float hue, float lightness, float saturation, float& red, float& green, float& blue)
{
    lightness = ZenLimitChannel(lightness);
    saturation = ZenLimitChannel(saturation);
    if (saturation == 0) {
        red = green = blue = lightness;
        return;
    }
    // Reverses the saturation formula of ZenRGBToHLS(): lightness 0.75 with saturation 1 gives
    // `most` = 1, and then `least` = 0.5, so that their mean is the lightness.
    const float most =
        lightness <= 0.5f ? lightness * (1 + saturation) : lightness + saturation - lightness * saturation;
    const float least = 2 * lightness - most, degrees = hue * 360;
    // The channels follow the same curve, a third of the circle apart. Hue 0 reads it at 120, 0
    // and -120 degrees, which makes red the largest. level() wraps the angles, so the hue needs no
    // limit.
    red = level(least, most, degrees + 120);
    green = level(least, most, degrees);
    blue = level(least, most, degrees - 120);
}

// The conversion gets its inputs by value, so they may be channels of this same object.
void ZenRGB::setHSV(const float& hue, const float& saturation, const float& value)
{
    ZenHSVToRGB(hue, saturation, value, red, green, blue);
}

void ZenRGB::setHLS(const float& hue, const float& lightness, const float& saturation)
{
    ZenHLSToRGB(hue, lightness, saturation, red, green, blue);
}

void ZenRGB::getHSV(float& hue, float& saturation, float& value) const
{
    ZenRGBToHSV(red, green, blue, hue, saturation, value);
}

void ZenRGB::getHLS(float& hue, float& lightness, float& saturation) const
{
    ZenRGBToHLS(red, green, blue, hue, lightness, saturation);
}

void ZenRGB::print() const
{
    ZenPrint("<%f, %f, %f>", static_cast<double>(red), static_cast<double>(green), static_cast<double>(blue));
}

void ZenColor::getHSV(float& hue, float& saturation, float& value) const
{
    rgb().getHSV(hue, saturation, value);
}

void ZenColor::getHLS(float& hue, float& lightness, float& saturation) const
{
    rgb().getHLS(hue, lightness, saturation);
}

// Goes through color(), so an existing colour that nearly matches is returned instead of a new
// one.
ZenColor* ZenDirector::colorHSV(const float& hue, const float& saturation, const float& value, unsigned long index)
{
    ZenRGB rgb;
    rgb.setHSV(hue, saturation, value);
    return color(rgb.red, rgb.green, rgb.blue, index);
}

ZenColor* ZenDirector::colorHLS(const float& hue, const float& lightness, const float& saturation, unsigned long index)
{
    ZenRGB rgb;
    rgb.setHLS(hue, lightness, saturation);
    return color(rgb.red, rgb.green, rgb.blue, index);
}

// Dark colours get a stronger contrast than light ones, which are close to white already.
void ZenComputeReliefColors(const ZenColor* base, ZenColor*& light, ZenColor*& dark, ZenColor*& sunken)
{
    ZenDirector* director = base->director();
    // Brightening can exceed 1: a value of 0.8 times 1.4 is 1.12 and is cut to 1. Saturation is
    // limited in the conversion.
    const auto shade = [&](float hue, float saturation, float value) {
        ZenColor* color = director->colorHSV(hue, saturation, std::min(value, 1.0f), 0);
        return color ? color : director->defaultForeground();
    };
    float hue, saturation, value;
    base->getHSV(hue, saturation, value);
    // A bright base has little room to get brighter, so its light shade also loses saturation. A
    // base value of 0.4 takes the other branch and gives 0.64 and 0.25.
    if (value > 0.5f) {
        light = shade(hue, saturation * 0.7f, value * 1.4f);
        dark = shade(hue, saturation, value * 0.7142857f);
    } else {
        light = shade(hue, saturation, value * 1.6f);
        dark = shade(hue, saturation * 1.42f, value * 0.625f);
    }
    // Lies between the base and the dark shade in value. For a black base the three values are 0,
    // so the shades do not differ from it.
    sunken = shade(hue, saturation, value * 0.8695652f);
}
