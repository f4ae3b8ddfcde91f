// Shared arrays: their numbers in a file, and the items that consist of a single array.

#include "stream/arrays.h"
#include "stream/items.h"
#include "stream/numbers.h"

namespace {

constexpr unsigned int kIndicesPerLine = 10;

// The accessor is a template argument, so each kind gets a plain function of the type that the
// `write` column in kKinds needs.
template<auto array>
void writeElements(ZenOStream& out, const ZenShare& share)
{
    ZenWriteElements(out, (share.*array)(), share.cardinal());
}

// Numbers of points take another way than the other arrays: ZenWriteNumbers separates them with
// commas, starts a new line after ten and writes the closing bracket itself.
template<>
void writeElements<&ZenShare::index>(ZenOStream& out, const ZenShare& share)
{
    ZenWriteNumbers(out, share.index(), share.cardinal(), kIndicesPerLine);
}

// The kinds of arrays, in the order of ZenShareType.
constexpr struct {
    // Used both ways: operator<< prints this word and operator>> finds the row by it. A changed
    // word makes existing files unreadable.
    const char* word;
    const char* origin; // the beginning of messages
    void (*write)(ZenOStream&, const ZenShare&);
    // Takes the word behind the tag, the count, the read-only flag and the origin, in this order.
    ZenShare* (*read)(ZenIStream&, const std::string&, unsigned int, unsigned long, const char*);
} kKinds[] = {
    {"sharedPoints", "ZenIStream : readSharedPoints", writeElements<&ZenShare::points>,
     ZenReadArray<&ZenShare::points>},
    {"sharedPoints4d", "ZenIStream : readSharedPoints4d", writeElements<&ZenShare::points4d>,
     ZenReadArray<&ZenShare::points4d>},
    {"sharedColors", "ZenIStream : readSharedColors", writeElements<&ZenShare::colors>,
     ZenReadArray<&ZenShare::colors>},
    {"sharedVectors", "ZenIStream : readSharedVectors", writeElements<&ZenShare::normals>,
     ZenReadArray<&ZenShare::normals>},
    {"sharedEdges", "ZenIStream : readSharedEdges", writeElements<&ZenShare::edges>, ZenReadArray<&ZenShare::edges>},
    {"sharedTextures", "ZenIStream : readSharedTextures", writeElements<&ZenShare::textures>,
     ZenReadArray<&ZenShare::textures>},
    {"sharedIndex", "ZenIStream : readSharedIndex", writeElements<&ZenShare::index>, ZenReadArray<&ZenShare::index>},
};

} // namespace

// Writes the numbers and the closing bracket; the caller has written the opening one. With a count
// of 0 there is just an empty line before the bracket. `perLine` must not be 0, because it is a
// divisor.
void ZenWriteNumbers(ZenOStream& out, const unsigned int* numbers, unsigned int count, unsigned int perLine)
{
    out.deeper();
    {
        ZenLine line(out);
        for (unsigned int i = 0; i < count; ++i) {
            // With 25 numbers and 10 per line, breaks come before i = 10 and i = 20. The test for
            // 0 prevents a break before the first number.
            if (i > 0 && i % perLine == 0)
                line << '\n' << out.tabulation();
            line << numbers[i] << (i + 1 < count ? ", " : " ");
        }
        line << '\n';
    }
    out.shallower();
    ZenLine(out) << "]\n";
}

unsigned long ZenOStream::find(unsigned int& number, const ZenShare* share)
{
    return m_numbers->find(m_numbers->shares, share->serial(), number);
}

ZenOStream& ZenOStream::operator<<(const ZenShare* share)
{
    if (!share || !share->data()) {
        ZenError("ZenOStream::writeSharedData : Bad arguments. \n");
        return *this;
    }
    // The type is used as an index without a check, so a new ZenShareType needs its row at the
    // same position.
    const auto& kind = kKinds[share->type()];
    unsigned int number;
    // `number` starts out uninitialized and both branches print it, so find() has to set it
    // whether or not the share is already known.
    if (find(number, share)) {
        ZenLine(*this) << kind.word << "\t.USE " << number << '\n';
        return *this;
    }
    writeComments("Shared data ...", 1);
    ZenLine(*this) << "cardinal\t" << share->cardinal() << (share->isReadOnly() ? "\treadOnly\n" : "\treadWrite\n");
    ZenLine(*this) << kind.word << ' ' << number << " [\n";
    kind.write(*this, *share);
    return *this;
}

// Does two jobs: given a share, it registers it under the number and returns null; given null, it
// looks the number up. The null after registering is therefore no sign of failure.
ZenShare* ZenIStream::findShared(unsigned int number, ZenShare* share)
{
    if (share) {
        m_numbers->shares.emplace_back(share);
        m_numbers->sharesByNumber.try_emplace(number, share); // if a number comes twice, the first share counts
        return nullptr;
    }
    const auto found = m_numbers->sharesByNumber.find(number);
    return found == m_numbers->sharesByNumber.end() ? nullptr : found->second;
}

// Leaves `share` null when the record ends early, the flag is bad or the key is unknown.
ZenIStream& ZenIStream::operator>>(ZenShare*& share)
{
    share = nullptr;
    if (ZenIsLacking(*this))
        return *this;
    unsigned int count = 0;
    // These values stand for a reference by ".USE", which is written without a "cardinal" line and
    // so goes straight to the search for its kind.
    unsigned long readOnly = 1;
    std::string word = ZenReadWord(m_in);
    if (word == "cardinal") {
        ZenReadNumber(m_in, count);
        word = ZenReadWord(m_in);
        if (word != "readOnly" && word != "readWrite") {
            ZenError("ZenIStream: ZenShare : Bad flag (%s or %s - %s)\n", "readOnly", "readWrite", word.c_str());
            return *this;
        }
        readOnly = word == "readOnly";
        nextItem();
        word = ZenReadWord(m_in);
    }
    const auto* const kind = std::ranges::find(kKinds, word, [](const auto& row) { return row.word; });
    if (kind == std::end(kKinds))
        ZenError("ZenIStream : ZenShare : Bad key (%s).\n", word.c_str());
    else
        share = kind->read(*this, ZenReadWord(m_in), count, readOnly, kind->origin);
    return *this;
}
