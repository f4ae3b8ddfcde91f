// Finds colours by name and by value. Equal colours are one object.

#include "display/colors/channels.h"
#include "display/state.h"
#include "display/x11/server_colors.h"

#include <zen/color.h>

#include <algorithm>
#include <charconv>
#include <cstdint>
#include <set>
#include <string_view>

namespace {

// True for names like "#F00", "#FF0000" and "#FFFF00000000".
bool spellsChannels(std::string_view name)
{
    // Only the length is checked here; readChannels() checks the digits. Names with three digits
    // per channel do not count and are looked up as server colours.
    return name.starts_with('#') && (name.size() == 4 || name.size() == 7 || name.size() == 13);
}

bool readChannels(std::string_view name, ZenRGB& rgb)
{
    // The division drops the '#': lengths 4, 7 and 13 give 1, 2 and 4 digits.
    const std::size_t digits = name.size() / 3;
    // The largest value with that many digits, 15, 255 or 65535, becomes 1. So "#F80" gives 1, 8 /
    // 15 and 0.
    const float most = static_cast<float>((1u << 4 * digits) - 1);
    float channels[3];
    for (std::size_t i = 0; i < 3; ++i) {
        const char* first = name.data() + 1 + i * digits;
        unsigned int value = 0;
        // Parsing stops at the first character that is no hexadecimal digit. Then `rgb` stays as
        // it was.
        if (std::from_chars(first, first + digits, value, 16).ptr != first + digits)
            return false;
        channels[i] = static_cast<float>(value) / most;
    }
    rgb = ZenRGB(channels[0], channels[1], channels[2]);
    return true;
}

// Returns the colour that comes first in the table. Only the buckets with the names of the colours are searched.
ZenColor* firstInTable(const ZenDirectorState& state, const std::vector<ZenColor*>& colors)
{
    // The set is ordered, so buckets are visited in the order of the table, and each just once.
    std::set<unsigned long> buckets;
    for (const ZenColor* color : colors) {
        buckets.insert(state.colors.bucketOf(ZenChannelName(color->red(), color->green(), color->blue())));
        buckets.insert(state.colors.bucketOf(color->name()));
        for (const std::string& alias : state.colorAliases.of(color))
            buckets.insert(state.colors.bucketOf(alias));
    }
    for (const unsigned long index : buckets)
        for (const auto& [name, color] : state.colors.bucket(index))
            if (std::find(colors.begin(), colors.end(), color) != colors.end())
                return color;
    // Needs at least one colour in the list.
    return colors.front();
}

// A negative difference wraps around, but its square is still right: -3 gives 9 and then 4. Even
// 65535 squared fits into 32 bits.
std::uint32_t halfSquare(int difference)
{
    return static_cast<std::uint32_t>(difference) * static_cast<std::uint32_t>(difference) >> 1;
}

} // namespace

ZenColor* ZenDirector::color(const char* name, unsigned long index)
{
    if (!name)
        return defaultForeground();
    if (ZenColor* known = m_state->colors.get(name))
        return known;

    ZenRGB rgb;
    // An unknown or misspelt name gets the default foreground and is not recorded, so the next
    // request tries again.
    if (!(spellsChannels(name) ? readChannels(name, rgb) : ZenFindServerColor(*this, name, rgb)))
        return defaultForeground();
    ZenColor* found = color(rgb.red, rgb.green, rgb.blue, index);
    addColorName(found, name);
    return found;
}

ZenColor* ZenDirector::color(const float& red, const float& green, const float& blue, unsigned long index)
{
    const ZenRGB rgb(ZenLimitChannel(red), ZenLimitChannel(green), ZenLimitChannel(blue));
    if (ZenColor* known = m_state->colors.get(ZenChannelName(rgb.red, rgb.green, rgb.blue).c_str()))
        return known;

    // The tolerance is wider than six steps of the 16-bit names, so a colour with another name may
    // still match.
    const std::vector<ZenColor*> near = m_state->colorIndex.near(rgb);
    if (near.empty())
        return new ZenColor(this, rgb.red, rgb.green, rgb.blue, index);
    if (near.size() == 1)
        return near.front();
    // Here the order in the table decides, not which colour is nearest.
    return firstInTable(*m_state, near);
}

// Pictures ask for the nearest colour again and again, so answers are kept until a colour comes or goes.
ZenColor* ZenDirector::nearestColor(unsigned short red, unsigned short green, unsigned short blue,
                                    unsigned int* distance) const
{
    constexpr std::size_t mostAnswers = 4096;
    // Clearing must come before try_emplace(), because `nearest` refers to an entry of this table.
    if (m_state->nearestColors.size() >= mostAnswers)
        m_state->nearestColors.clear();
    const std::uint64_t value = static_cast<std::uint64_t>(red) << 32 | static_cast<std::uint64_t>(green) << 16 | blue;
    const auto [entry, isNew] = m_state->nearestColors.try_emplace(value);
    ZenDirectorState::NearestColor& nearest = entry->second;
    if (isNew) {
        std::uint64_t least = UINT64_MAX;
        for (ZenColor* color : m_state->colors.objects()) {
            const std::uint64_t sum = std::uint64_t(halfSquare(red - ZenChannelBits(color->red()))) +
                                      halfSquare(green - ZenChannelBits(color->green())) +
                                      halfSquare(blue - ZenChannelBits(color->blue()));
            // Among equally distant colours, the last one visited wins.
            if (sum <= least) {
                least = sum;
                nearest.color = color;
            }
        }
        // Three halved squares can exceed 32 bits: from black to white the sum is 6442254336,
        // which is reported as UINT32_MAX. Without colours, the result is null and the distance 0.
        nearest.distance = nearest.color ? static_cast<unsigned int>(std::min<std::uint64_t>(least, UINT32_MAX)) : 0;
    }
    if (distance)
        *distance = nearest.distance;
    return nearest.color;
}
