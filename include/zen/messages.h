#pragma once

#include <zen/table.h>

#include <iosfwd>

class ZenDirector;

// The text of a label in the director's language, or the label itself.
const char* ZenGetMessage(ZenDirector* director, const char* label);

// A label with its translations. Languages are interned names: ZenGetKey("english", 1).
class ZenMessage {
public:
    explicit ZenMessage(const char* label);
    ~ZenMessage();
    ZenMessage(const ZenMessage&) = delete;
    ZenMessage& operator=(const ZenMessage&) = delete;

    const char* label() const { return m_label; }
    void putMessage(ZenKey* language, const char* text, unsigned long copy); // with copy 0 it owns the text, from new[]
    const char* getValue(ZenKey* language) const;
    void remove(ZenKey* language);
    ZenMessage* copy() const;
    void write(std::ostream& out) const;
    unsigned long read(std::istream& in);

    const ZenAList& translations() const { return m_translations; }

private:
    char* m_label;
    ZenAList m_translations;
};

class ZenMessageDatabase : public ZenStringHashTable {
public:
    using ZenStringHashTable::ZenStringHashTable;
    ~ZenMessageDatabase();

    void clean();
    ZenMessage* find(const char* label) const;
    ZenMessage* makeMessage(const char* label); // in place of the one filed under the label
    unsigned long removeMessage(const char* label);
    void putMessage(const char* label, ZenKey* language, const char* text, unsigned long copy);
    const char* getMessage(const char* label, ZenKey* language) const;
    void remove(ZenKey* language);
    void add(ZenMessageDatabase* other);

    void write(std::ostream& out) const;
    unsigned long read(std::istream& in);
    void write(const char* file) const;
    unsigned long read(const char* file);
};
