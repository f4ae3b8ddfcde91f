#include "stream/format.h"
#include "stream/numbers.h"

#include <zen/stream.h>

#include <algorithm>
#include <ostream>

ZenOStream::ZenOStream(std::ostream& out) :
    m_out(out), m_numbers(std::make_unique<ZenOStreamNumbers>()), m_format(std::make_unique<ZenClassicFormat>(out))
{
}

ZenOStream::~ZenOStream() = default;

const char* ZenOStream::tabulation() const
{
    static constexpr char tabs[] = "\t\t\t\t\t\t\t\t\t\t";
    constexpr int most = sizeof tabs - 1;
    return tabs + most - (m_depth >= 0 ? std::min<int>(m_depth, most) : most);
}

ZenOStream& ZenOStream::operator<<(std::ostream& (*manipulator)(std::ostream&))
{
    m_out << manipulator;
    return *this;
}
