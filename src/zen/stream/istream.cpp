#include "stream/numbers.h"

#include <zen/stream.h>

ZenIStream::ZenIStream(ZenDirector* director, std::istream& in) :
    m_director(director), m_in(in), m_numbers(std::make_unique<ZenIStreamNumbers>())
{
}

ZenIStream::~ZenIStream() = default;
