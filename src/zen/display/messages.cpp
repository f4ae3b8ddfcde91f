#include "display/state.h"
#include "foundation/classic_format.h"
#include "foundation/copy_text.h"
#include "foundation/lexis.h"
#include "foundation/table_items.h"

#include <zen/messages.h>
#include <zen/report.h>

#include <cstdlib>
#include <fstream>

namespace {

constexpr int kFormatVersion = 1;

void writeString(std::ostream& out, const char* text)
{
    ZenWriteString(out, text, 0, 0);
}

const char* setting(const char* variable, const char* otherwise)
{
    const char* value = std::getenv(variable);
    return value ? value : otherwise;
}

template<class Action>
void forEachMessage(const ZenMessageDatabase& database, Action action)
{
    ZenForEachItem(database, [&](const ZenAListItem& item) { action(static_cast<ZenMessage*>(item.value)); });
}

} // namespace

const char* ZenGetMessage(ZenDirector* director, const char* label)
{
    const ZenMessageDatabase* messages = director->messages(); // null while the director closes
    const char* text = messages ? messages->getMessage(label, director->language()) : nullptr;
    return text ? text : label;
}

void ZenDirector::initDatabase()
{
    m_state->language = ZenGetKey(setting("ZENLANG", "english"), 1);
    m_state->messages = std::make_unique<ZenMessageDatabase>(11);
    if (const char* file = findInPath(setting("ZENDB", "zn.dbm")))
        m_state->messages->read(file);
}

ZenMessage::~ZenMessage()
{
    for (const ZenAListItem* item = m_translations.first; item; item = item->next)
        delete[] static_cast<char*>(item->value);
}

void ZenMessage::putMessage(ZenKey* language, const char* text, unsigned long copy)
{
    char* own = copy ? ZenCopyText(text) : const_cast<char*>(text);
    char* old = static_cast<char*>(m_translations.get(language));
    if (!old)
        m_translations.insert(language, own);
    else if (old != own) {
        m_translations.replace(language, own);
        delete[] old;
    }
}

const char* ZenMessage::getValue(ZenKey* language) const
{
    return static_cast<const char*>(m_translations.get(language));
}

void ZenMessage::remove(ZenKey* language)
{
    delete[] static_cast<char*>(m_translations.get(language));
    m_translations.remove(language);
}

ZenMessage* ZenMessage::copy() const
{
    ZenMessage* message = new ZenMessage(label());
    for (const ZenAListItem* item = m_translations.first; item; item = item->next)
        message->m_translations.insert(item->key, ZenCopyText(static_cast<const char*>(item->value)));
    return message;
}

void ZenMessage::write(std::ostream& out) const
{
    const ZenClassicFormat format(out);
    writeString(out, label());
    out << ' ' << m_translations.length() << '\n';
    for (const ZenAListItem* item = m_translations.first; item; item = item->next) {
        writeString(out, static_cast<const ZenKey*>(item->key)->name);
        out << ' ';
        writeString(out, static_cast<const char*>(item->value));
        out << '\n';
    }
}

unsigned long ZenMessage::read(std::istream& in)
{
    const char* label = ZenReadString(in);
    if (!in.good())
        return 0;
    m_label = label;
    return readTranslations(in);
}

unsigned long ZenMessage::readTranslations(std::istream& in)
{
    unsigned int count = 0;
    for (ZenReadNumber(in, count); count; --count) {
        ZenKey* language = ZenGetKey(ZenReadString(in), 1);
        const char* text = ZenReadString(in);
        if (!in.good())
            return 0;
        putMessage(language, text, 1);
    }
    return !in.fail();
}

ZenMessageDatabase::~ZenMessageDatabase()
{
    clean();
}

void ZenMessageDatabase::clean()
{
    forEachMessage(*this, [](ZenMessage* message) { delete message; });
    empty();
}

ZenMessage* ZenMessageDatabase::find(const char* label) const
{
    return static_cast<ZenMessage*>(get(label));
}

ZenMessage* ZenMessageDatabase::makeMessage(const char* label)
{
    ZenMessage* message = new ZenMessage(label); // `label` may belong to the message that is deleted below
    removeMessage(message->label());
    put(message->label(), message);
    return message;
}

unsigned long ZenMessageDatabase::removeMessage(const char* label)
{
    ZenMessage* message = find(label);
    if (!message)
        return 0;
    ZenStringHashTable::remove(message->label());
    delete message;
    return 1;
}

void ZenMessageDatabase::putMessage(const char* label, ZenKey* language, const char* text, unsigned long copy)
{
    ZenMessage* message = find(label);
    if (!message)
        message = makeMessage(label);
    message->putMessage(language, text, copy);
}

const char* ZenMessageDatabase::getMessage(const char* label, ZenKey* language) const
{
    const ZenMessage* message = find(label);
    return message ? message->getValue(language) : nullptr;
}

void ZenMessageDatabase::remove(ZenKey* language)
{
    forEachMessage(*this, [language](ZenMessage* message) { message->remove(language); });
}

void ZenMessageDatabase::add(ZenMessageDatabase* other)
{
    forEachMessage(*other, [this](const ZenMessage* message) {
        for (const ZenAListItem* item = message->translations().first; item; item = item->next)
            putMessage(message->label(), static_cast<ZenKey*>(const_cast<void*>(item->key)),
                       static_cast<const char*>(item->value), 1);
    });
}

void ZenMessageDatabase::write(std::ostream& out) const
{
    const ZenClassicFormat format(out);
    out << "// ZenMessageDatabase " << kFormatVersion << ' ' << ZenDate() << "\nTotal " << count() << '\n';
    forEachMessage(*this, [&out](const ZenMessage* message) { message->write(out); });
}

unsigned long ZenMessageDatabase::read(std::istream& in)
{
    double version = 0;
    const bool isValid = ZenReadWord(in) == "//" && ZenReadWord(in) == "ZenMessageDatabase" &&
                         ZenReadNumber(in, version) && version <= kFormatVersion && in.good();
    if (!isValid)
        return static_cast<unsigned long>(ZenError("## Not a valid Zentor message database file.\n"));
    ZenReadLine(in);

    ZenReadWord(in); // "Total"
    unsigned int count = 0;
    for (ZenReadNumber(in, count); count; --count) {
        const char* label = ZenReadString(in);
        if (!in.good())
            return 0;
        ZenMessage* message = find(label);
        if (!message)
            message = makeMessage(label);
        if (!message->readTranslations(in))
            return 0;
    }
    return !in.fail();
}

void ZenMessageDatabase::write(const char* file) const
{
    if (std::ofstream out(file); out)
        write(out);
}

unsigned long ZenMessageDatabase::read(const char* file)
{
    std::ifstream in(file);
    return in ? read(in) : 0;
}
