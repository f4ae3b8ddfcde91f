#include <zen/stream.h>

ZenIStream::ZenIStream(ZenDirector* director, std::istream& in) : m_director(director), m_in(in) {}

ZenIStream::~ZenIStream() = default;
