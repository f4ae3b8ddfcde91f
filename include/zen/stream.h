#pragma once

#include <zen/geometry2d.h>
#include <zen/geometry3d.h>

#include <iosfwd>
#include <memory>

class ZenClassicFormat;
class ZenColor;
class ZenDirector;
class ZenRGB;

// The library's text format: items separated by white space, comments from "%" to the end of the line.

class ZenOStream {
public:
    explicit ZenOStream(std::ostream& out);
    virtual ~ZenOStream();

    const char* tabulation() const; // the indentation of the current depth
    void deeper() { ++m_depth; }
    void shallower() { --m_depth; }
    std::ostream& out() const { return m_out; }

    ZenOStream& operator<<(std::ostream& (*manipulator)(std::ostream&));
    ZenOStream& operator<<(const ZenColor* color);
    ZenOStream& operator<<(const ZenRGB& rgb);

private:
    std::ostream& m_out;
    std::unique_ptr<ZenClassicFormat> m_format; // the stream gets its own back
    short m_depth = 0;
};

// Builds what it reads for one director.
class ZenIStream {
public:
    ZenIStream(ZenDirector* director, std::istream& in);
    virtual ~ZenIStream();

    void nextItem(); // over white space and comments
    ZenDirector* director() const { return m_director; }
    std::istream& in() const { return m_in; }

    ZenIStream& operator>>(ZenColor*& color); // null when it is damaged
    ZenIStream& operator>>(ZenRGB& rgb);

private:
    ZenDirector* m_director;
    std::istream& m_in;
};

// Quoted strings, with the usual escapes. The text read is valid until the next one is.
void ZenWriteString(std::ostream& out, const char* text, unsigned int length, unsigned long endWithNul);
char* ZenReadString(std::istream& in);

// The plain numbers of a value, in the order of its fields.
std::ostream& operator<<(std::ostream& out, const Zen2dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen2dRect& r);
std::ostream& operator<<(std::ostream& out, const Zen3dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen4dPoint& p);
std::ostream& operator<<(std::ostream& out, const Zen3dVector& v);
std::ostream& operator<<(std::ostream& out, const Zen3dRect& r);
std::ostream& operator<<(std::ostream& out, const Zen3dVolume& v);
std::ostream& operator<<(std::ostream& out, const Zen3dMatrix& m);
std::ostream& operator<<(std::ostream& out, const ZenRGB& rgb);
std::istream& operator>>(std::istream& in, Zen2dPoint& p);
std::istream& operator>>(std::istream& in, Zen2dRect& r);
std::istream& operator>>(std::istream& in, Zen3dPoint& p);
std::istream& operator>>(std::istream& in, Zen4dPoint& p);
std::istream& operator>>(std::istream& in, Zen3dVector& v);
std::istream& operator>>(std::istream& in, Zen3dRect& r);
std::istream& operator>>(std::istream& in, Zen3dVolume& v);
std::istream& operator>>(std::istream& in, Zen3dMatrix& m);
std::istream& operator>>(std::istream& in, ZenRGB& rgb);
