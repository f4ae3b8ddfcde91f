#pragma once

#include <string>
#include <unordered_map>
#include <vector>

class ZenColor;

// Additional names of colours. An alias stays with the first colour that got it.
class ZenColorAliases {
public:
    ZenColor* find(const std::string& alias) const
    {
        const auto found = m_colors.find(alias);
        return found == m_colors.end() ? nullptr : found->second;
    }
    const std::vector<std::string>& of(const ZenColor* color) const // in the order in which they were added
    {
        static const std::vector<std::string> none;
        const auto found = m_aliases.find(color);
        return found == m_aliases.end() ? none : found->second;
    }

    const std::unordered_map<std::string, ZenColor*>& all() const { return m_colors; }

    bool add(const std::string& alias, ZenColor* color) // false when the alias is taken
    {
        if (!m_colors.try_emplace(alias, color).second)
            return false;
        m_aliases[color].push_back(alias);
        return true;
    }
    void removeAll(const ZenColor* color)
    {
        for (const std::string& alias : of(color))
            m_colors.erase(alias);
        m_aliases.erase(color);
    }

private:
    std::unordered_map<std::string, ZenColor*> m_colors;
    std::unordered_map<const ZenColor*, std::vector<std::string>> m_aliases;
};
