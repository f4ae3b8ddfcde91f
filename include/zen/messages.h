#pragma once

#include <zen/table.h>

#include <iosfwd>
#include <string>

class ZenDirector;

// The text of a label in the director's language, or the label itself. The environment variable ZENLANG names the
// language ("english" if it is not set), and ZENDB the file of texts in the search path ("zn.dbm"). To change the
// language while the program runs, read other texts for the same one into messages(), and draw the windows again.
const char* ZenGetMessage(ZenDirector* director, const char* label);

// A label with its translations. Languages are interned names: ZenGetKey("english", 1).
class ZenMessage {
public:
    explicit ZenMessage(const char* label) : m_label(label) {}
    ~ZenMessage();
    ZenMessage(const ZenMessage&) = delete;
    ZenMessage& operator=(const ZenMessage&) = delete;

    const char* label() const { return m_label.c_str(); }
    void putMessage(ZenKey* language, const char* text, unsigned long copy); // copy 0: takes over the text, from new[]
    const char* getValue(ZenKey* language) const;                            // null when there is none
    void remove(ZenKey* language);
    ZenMessage* copy() const;
    void write(std::ostream& out) const;
    unsigned long read(std::istream& in); // also reads the label: not for messages in a database

    const ZenAList& translations() const { return m_translations; } // texts by language, the newest first

private:
    friend class ZenMessageDatabase;

    unsigned long readTranslations(std::istream& in);

    std::string m_label;
    ZenAList m_translations;
};

// Messages by label, which belong to the database.
class ZenMessageDatabase : public ZenStringHashTable {
public:
    using ZenStringHashTable::ZenStringHashTable;
    ~ZenMessageDatabase();

    void clean();
    ZenMessage* find(const char* label) const;  // null when there is none
    ZenMessage* makeMessage(const char* label); // replaces the message of this label
    unsigned long removeMessage(const char* label);
    void putMessage(const char* label, ZenKey* language, const char* text, unsigned long copy);
    const char* getMessage(const char* label, ZenKey* language) const; // null when there is none
    void remove(ZenKey* language);
    void add(ZenMessageDatabase* other); // copies all its texts, which replace earlier ones

    // Reading adds messages. At the first damage it stops, keeps what came before and returns 0.
    void write(std::ostream& out) const;
    unsigned long read(std::istream& in);
    void write(const char* file) const;
    unsigned long read(const char* file);
};
