#pragma once

#include <zen/table.h>

#include <iosfwd>
#include <string>

class ZenDirector;

// The text of a label in the director's language, or the label itself.
const char* ZenGetMessage(ZenDirector* director, const char* label);

// A label with its translations. Languages are interned names: ZenGetKey("english", 1).
class ZenMessage {
public:
    explicit ZenMessage(const char* label) : m_label(label) {}
    ~ZenMessage();
    ZenMessage(const ZenMessage&) = delete;
    ZenMessage& operator=(const ZenMessage&) = delete;

    const char* label() const { return m_label.c_str(); }
    void putMessage(ZenKey* language, const char* text, unsigned long copy); // with copy 0 it owns the text, from new[]
    const char* getValue(ZenKey* language) const;                            // null when there is none
    void remove(ZenKey* language);
    ZenMessage* copy() const;
    void write(std::ostream& out) const;
    unsigned long read(std::istream& in); // takes the label too: not for a message that stands in a database

    const ZenAList& translations() const { return m_translations; } // texts by language, the newest first

private:
    friend class ZenMessageDatabase;

    unsigned long readTranslations(std::istream& in);

    std::string m_label;
    ZenAList m_translations;
};

// Messages by label. It owns them.
class ZenMessageDatabase : public ZenStringHashTable {
public:
    using ZenStringHashTable::ZenStringHashTable;
    ~ZenMessageDatabase();

    void clean();
    ZenMessage* find(const char* label) const;  // null when there is none
    ZenMessage* makeMessage(const char* label); // a new one, in place of the one filed under the label
    unsigned long removeMessage(const char* label);
    void putMessage(const char* label, ZenKey* language, const char* text, unsigned long copy);
    const char* getMessage(const char* label, ZenKey* language) const; // null when there is none
    void remove(ZenKey* language);
    void add(ZenMessageDatabase* other); // copies of all its texts; they replace those that are here

    // Reading adds to what is here. It stops at the first damage, keeps what came before and returns 0.
    void write(std::ostream& out) const;
    unsigned long read(std::istream& in);
    void write(const char* file) const;
    unsigned long read(const char* file);
};
