#pragma once

#include <zen/resource.h>

#include <vector>

// Dashes are the lengths of drawn and skipped pieces in turn; the mask does the same for lines in 3D scenes.
class ZenLineStyle : public ZenResource {
public:
    ZenLineStyle(ZenDirector* director, unsigned short count, const unsigned char* dashes, unsigned short offset,
                 unsigned short mask);
    ~ZenLineStyle() override;

    void* internal(const ZenCanvas* canvas) const override;
    unsigned long remove(const ZenCanvas* canvas);

    unsigned short count() const { return static_cast<unsigned short>(m_dashes.size()); }
    unsigned short offset() const { return m_offset; }
    const unsigned char* dashes() const { return count() ? m_dashes.data() : nullptr; }
    unsigned short mask() const { return m_mask; }

private:
    std::vector<unsigned char> m_dashes;
    unsigned short m_offset;
    unsigned short m_mask;
};
