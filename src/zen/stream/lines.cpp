// The fields of a record. Each field is a line that begins with the name of the value's type.

#include "foundation/copy_text.h"
#include "stream/field.h"
#include "stream/items.h"
#include "stream/named_files.h"

#include <zen/canvas.h>
#include <zen/director.h>
#include <zen/file_bitmap.h>
#include <zen/text.h>

namespace {

template<class Value>
ZenOStream& writeLine(ZenOStream& out, const char* tag, const Value& value)
{
    ZenWriteField(out, tag, value);
    return out;
}

void writeTextLine(ZenOStream& out, const char* tag, const char* text)
{
    // The temporary ZenLine writes its text at the end of this statement, so the tag is in the
    // stream before the string, which goes there directly. A named ZenLine would hold the tag back
    // until the function returns.
    ZenLine(out) << tag << '\t';
    ZenWriteString(out.out(), text, 0, 0);
    out.out() << '\n';
}

// Coordinates from files are limited, so that sums and differences of several of them do not overflow. No window comes
// near this limit.
constexpr int kFarthest = 1 << 28;

// The limit is 268435456, so a sum of up to seven such coordinates still fits a 32-bit int: 7 *
// 268435456 is 1879048192.
void limit(Zen2dPoint& point)
{
    point.x = std::clamp(point.x, -kFarthest, kFarthest);
    point.y = std::clamp(point.y, -kFarthest, kFarthest);
}

void limit(Zen2dRect& rect)
{
    // The cast picks the overload for points. Without it, this function would call itself without
    // end.
    limit(static_cast<Zen2dPoint&>(rect));
    // Compared as unsigned numbers, so only the upper end needs a limit: 4294967295, the pattern
    // of -1, becomes 268435456.
    rect.w = std::min<unsigned int>(rect.w, kFarthest);
    rect.h = std::min<unsigned int>(rect.h, kFarthest);
}

template<class Value>
ZenIStream& readLine(ZenIStream& in, const char* tag, Value& value, const char* message = kBadData)
{
    // Also true when the record lacks the line. The value that the caller passed in is limited
    // then.
    const bool isRead = ZenReadField(in, tag, message, value);
    // Decided at compile time, because limit() exists only for points and what derives from them;
    // for a float, the call would not compile.
    if constexpr (std::is_base_of_v<Zen2dPoint, Value>)
        if (isRead)
            limit(value);
    return in;
}

// Does not ask whether the record ends here: a lacking line makes the result false and leaves the
// text as it is.
bool readTextLine(ZenIStream& in, const char* tag, std::string& text, const char* message)
{
    if (!ZenReadTag(in, tag, message))
        return false;
    text = ZenReadString(in.in());
    return true;
}

void writeNames(ZenOStream& out, const char* bitmap, const char* mask)
{
    writeTextLine(out, "bitmap", bitmap);
    writeTextLine(out, "mask", mask);
}

bool readNames(ZenIStream& in, std::string& bitmap, std::string& mask)
{
    if (!readTextLine(in, "bitmap", bitmap, "ZenIStream : Bad bitmap value."))
        return false;
    // The result counts only the bitmap line. After a wrong mask tag the mask name stays empty,
    // and the bitmap is used without a mask.
    readTextLine(in, "mask", mask, "ZenIStream : Bad bitmap mask value.");
    return true;
}

ZenBitmap* findBitmap(ZenDirector& director, const std::string& name)
{
    if (name.empty())
        return nullptr;
    // Asked before the file is checked, so a bitmap that the director has already is not read
    // again.
    if (ZenBitmap* const known = director.bitmap(name.c_str())) // many actors share a bitmap
        return known;
    return director.readBitmap(director.rootCanvas(), ZenMayRead(director, name) ? name.c_str() : "");
}

// Two bitmaps that mask each other would keep each other alive for ever.
bool mayMask(const ZenBitmap& mask, const ZenBitmap& bitmap)
{
    // Because a mask must have no mask itself, no ring can close: once B masks A, A is refused as
    // a mask for B. A bitmap that has a mask keeps it, whatever a later record names, since other
    // actors may share the bitmap. Comparing the addresses keeps a bitmap from masking itself.
    return &mask != &bitmap && !mask.mask() && !bitmap.mask() && mask.depth() == 1;
}

} // namespace

bool ZenIsNamed(const ZenBitmap* bitmap, std::string_view name)
{
    return bitmap && bitmap->name() && bitmap->name() == name;
}

ZenBitmap* ZenFindBitmap(ZenDirector& director, const std::string& name, const std::string& maskName)
{
    ZenBitmap* const bitmap = findBitmap(director, name);
    if (maskName.empty() || !ZenIsNamed(bitmap, name))
        return bitmap;
    ZenBitmap* const mask = findBitmap(director, maskName);
    if (ZenIsNamed(mask, maskName) && mayMask(*mask, *bitmap))
        bitmap->setMask(mask);
    return bitmap;
}

// The tag names the type, so a value has to be read by the operator of the type that wrote it: an
// int is written as "iData", and the reader of a long rejects that because it wants "lData".
ZenOStream& ZenOStream::operator<<(const short value)
{
    return writeLine(*this, "sData", value);
}

ZenOStream& ZenOStream::operator<<(const unsigned short value)
{
    return writeLine(*this, "usData", value);
}

ZenOStream& ZenOStream::operator<<(const int value)
{
    return writeLine(*this, "iData", value);
}

ZenOStream& ZenOStream::operator<<(const unsigned int value)
{
    return writeLine(*this, "uiData", value);
}

ZenOStream& ZenOStream::operator<<(const long value)
{
    return writeLine(*this, "lData", value);
}

ZenOStream& ZenOStream::operator<<(const unsigned long value)
{
    return writeLine(*this, "ulData", value);
}

ZenOStream& ZenOStream::operator<<(const float value)
{
    return writeLine(*this, "fData", value);
}

ZenOStream& ZenOStream::operator<<(const double value)
{
    return writeLine(*this, "dData", value);
}

ZenOStream& ZenOStream::operator<<(const Zen2dPoint& point)
{
    return writeLine(*this, "point2d", point);
}

ZenOStream& ZenOStream::operator<<(const Zen2dRect& rect)
{
    return writeLine(*this, "rect2d", rect);
}

ZenOStream& ZenOStream::operator<<(const Zen3dPoint& point)
{
    return writeLine(*this, "point3d", point);
}

ZenOStream& ZenOStream::operator<<(const Zen4dPoint& point)
{
    return writeLine(*this, "point4d", point);
}

ZenOStream& ZenOStream::operator<<(const Zen3dVector& vector)
{
    return writeLine(*this, "vector3d", vector);
}

ZenOStream& ZenOStream::operator<<(const Zen3dRect& rect)
{
    return writeLine(*this, "rect3d", rect);
}

ZenOStream& ZenOStream::operator<<(const Zen3dVolume& volume)
{
    return writeLine(*this, "volume3d", volume);
}

ZenOStream& ZenOStream::operator<<(const ZenPosition position)
{
    // The cast is needed: ZenLine has no overload for enumerations, and the position would be
    // converted to char and written as a character.
    ZenLine(*this) << "position " << static_cast<unsigned long>(position) << '\n';
    return *this;
}

ZenOStream& ZenOStream::operator<<(const char* label)
{
    writeTextLine(*this, "label", label);
    return *this;
}

ZenOStream& ZenOStream::operator<<(const ZenBitmap* bitmap)
{
    const ZenBitmap* const mask = bitmap ? bitmap->mask() : nullptr;
    // Both lines are written even for a null bitmap, because the reader asks for both tags.
    writeNames(*this, bitmap ? bitmap->name() : nullptr, mask ? mask->name() : nullptr);
    return *this;
}

ZenOStream& operator<<(ZenOStream& out, const ZenFileBitmap& bitmap)
{
    writeNames(out, bitmap.name(), bitmap.maskName());
    return out;
}

ZenOStream& ZenOStream::operator<<(const Zen3dMatrix& matrix)
{
    ZenLine(*this) << "matrix3d \n";
    deeper();
    for (const auto& row : matrix.m)
        ZenLine(*this) << row[0] << ' ' << row[1] << ' ' << row[2] << ' ' << row[3] << " \n";
    shallower();
    return *this;
}

ZenIStream& ZenIStream::operator>>(short& value)
{
    return readLine(*this, "sData", value);
}

ZenIStream& ZenIStream::operator>>(unsigned short& value)
{
    return readLine(*this, "usData", value);
}

ZenIStream& ZenIStream::operator>>(int& value)
{
    return readLine(*this, "iData", value);
}

ZenIStream& ZenIStream::operator>>(unsigned int& value)
{
    return readLine(*this, "uiData", value);
}

ZenIStream& ZenIStream::operator>>(long& value)
{
    return readLine(*this, "lData", value);
}

ZenIStream& ZenIStream::operator>>(unsigned long& value)
{
    return readLine(*this, "ulData", value);
}

ZenIStream& ZenIStream::operator>>(float& value)
{
    return readLine(*this, "fData", value);
}

ZenIStream& ZenIStream::operator>>(double& value)
{
    return readLine(*this, "dData", value);
}

ZenIStream& ZenIStream::operator>>(Zen2dPoint& point)
{
    return readLine(*this, "point2d", point, "ZenIStream : Not a 2dPoint object.");
}

ZenIStream& ZenIStream::operator>>(Zen2dRect& rect)
{
    return readLine(*this, "rect2d", rect, "ZenIStream : Not a 2dRect object.");
}

ZenIStream& ZenIStream::operator>>(Zen3dPoint& point)
{
    return readLine(*this, "point3d", point);
}

ZenIStream& ZenIStream::operator>>(Zen4dPoint& point)
{
    return readLine(*this, "point4d", point);
}

ZenIStream& ZenIStream::operator>>(Zen3dVector& vector)
{
    return readLine(*this, "vector3d", vector);
}

ZenIStream& ZenIStream::operator>>(Zen3dRect& rect)
{
    return readLine(*this, "rect3d", rect);
}

ZenIStream& ZenIStream::operator>>(Zen3dVolume& volume)
{
    return readLine(*this, "volume3d", volume);
}

ZenIStream& ZenIStream::operator>>(Zen3dMatrix& matrix)
{
    return readLine(*this, "matrix3d", matrix);
}

ZenIStream& ZenIStream::operator>>(ZenPosition& position)
{
    constexpr unsigned long all = 2 * ZenDotBox - 1; // the greatest sum of positions
    // Starts from the present position, so that a record without this line keeps it.
    unsigned long number = position;
    readLine(*this, "position", number, "ZenIStream : Bad position data.");
    // Higher bits from a damaged text are dropped, so the result is never greater than the sum of
    // all positions.
    position = static_cast<ZenPosition>(number & all);
    return *this;
}

ZenIStream& ZenIStream::operator>>(const char*& label)
{
    // After a wrong tag or at the end of the record, the caller's pointer stays as it was.
    // Otherwise it gets the pointer from ZenReadString itself; no copy is made here.
    if (ZenReadTag(*this, "label", "ZenIStream : Bad label value."))
        label = ZenReadString(m_in);
    return *this;
}

ZenIStream& ZenIStream::operator>>(char*& label)
{
    // Starts as null, so a label that cannot be read gives null, unlike in the operator above. A
    // label that is read is copied for the caller.
    const char* text = nullptr;
    *this >> text;
    label = text ? ZenCopyText(text) : nullptr;
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenText& label)
{
    if (ZenReadTag(*this, "label", "ZenIStream : Bad label value."))
        label = ZenReadString(m_in);
    return *this;
}

ZenIStream& ZenIStream::operator>>(ZenBitmap*& bitmap)
{
    std::string name, mask;
    bitmap = readNames(*this, name, mask) ? ZenFindBitmap(*m_director, name, mask) : nullptr;
    return *this;
}

ZenIStream& operator>>(ZenIStream& in, ZenFileBitmap& bitmap)
{
    // A record that ends here leaves the bitmap as it is. The operator for ZenBitmap has no such
    // check and gives null then.
    if (ZenIsLacking(in))
        return in;
    std::string name, mask;
    if (readNames(in, name, mask))
        bitmap.read(in.director(), name.c_str(), mask.c_str());
    else
        bitmap = nullptr;
    return in;
}
