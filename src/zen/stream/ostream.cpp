// Writes the head of a file, its numbered records and its end.

#include "foundation/classic_format.h"
#include "stream/line.h"
#include "stream/numbers.h"

#include <zen/actor.h>
#include <zen/report.h>
#include <zen/table.h>

#include <algorithm>
#include <cstdint>
#include <deque>
#include <optional>
#include <queue>
#include <utility>

namespace {

// The property of actors that an application has numbered itself. Such actors have their record elsewhere.
const ZenKey* ownNumber()
{
    return ZenGetKey("P_num", 0);
}

// The order of the records. What an actor refers to comes before it, except where references form a circle. Apart from
// that, each layer keeps its order, because actors lie on each other in the order in which they are read: an actor that
// has to come early takes along what lies below it.
class RecordOrder {
public:
    RecordOrder(std::unordered_map<const ZenActor*, unsigned int>& numbers, const ZenActor* const* actors,
                unsigned int count) :
        m_numbers(numbers),
        m_ownNumber(ownNumber())
    {
        for (unsigned int i = 0; i < count; ++i)
            recordOf(const_cast<ZenActor*>(actors[i]));
        for (Record& record : m_records) {
            record.keepsPlace = true;
            m_layers[record.actor->layer()].push(&record);
        }
        for (std::size_t i = 0; i < m_records.size(); ++i) // there may be more actors behind each reference
            addReferences(m_records[i]);
        for (Record& record : m_records)
            add(record);
    }

    const std::vector<const ZenActor*>& actors() const { return m_ordered; }

private:
    struct Record {
        ZenActor* actor;
        bool mayRise;                         // a link, unless it has come down itself
        std::vector<Record*> references = {}; // still to be added, the next one last
        bool keepsPlace = false;              // comes behind everything below it in its layer
        bool isOnPath = false, isAdded = false;
    };

    Record* recordOf(ZenActor* actor) // null for an actor that the application has numbered
    {
        if (m_ownNumber && actor->hasUserProperty(m_ownNumber))
            return nullptr;
        const auto [entry, isNew] = m_numbers.try_emplace(actor, static_cast<unsigned int>(m_records.size()));
        if (isNew)
            m_records.push_back({actor, actor->getProperty(ZenLinkFlag) != 0});
        return &m_records[entry->second];
    }

    void addReferences(Record& record)
    {
        std::vector<ZenActor*> found;
        const auto add = [](ZenActor* reference, void* all) {
            static_cast<std::vector<ZenActor*>*>(all)->push_back(reference);
        };
        record.actor->mapReferences(add, &found);
        for (; !found.empty(); found.pop_back())
            if (Record* const reference = found.back() ? recordOf(found.back()) : nullptr)
                record.references.push_back(reference);
    }

    void add(Record& wanted)
    {
        while (!wanted.isAdded) {
            Record* const next = m_path.empty() ? &wanted : nextBefore(*m_path.back());
            if (!next) {
                m_ordered.push_back(m_path.back()->actor);
                m_numbers[m_ordered.back()] = static_cast<unsigned int>(m_ordered.size());
                m_path.back()->isAdded = true;
                m_path.pop_back();
            } else if (!std::exchange(next->isOnPath, true)) {
                m_path.push_back(next);
            } else if (const std::optional<std::size_t> length = giveWay(next)) {
                for (; m_path.size() > *length; m_path.pop_back())
                    m_path.back()->isOnPath = false;
            } else {
                m_path.back()->references.pop_back();
            }
        }
    }

    // What has to come next before this record can: one of its references, or the lowest actor in the layer of that.
    Record* nextBefore(Record& record)
    {
        while (!record.references.empty() && record.references.back()->isAdded)
            record.references.pop_back();
        Record* const reference = record.references.empty() ? nullptr : record.references.back();
        if (!reference || !reference->keepsPlace)
            return reference;
        std::queue<Record*>& layer = m_layers[reference->actor->layer()];
        while (layer.front()->isAdded || !layer.front()->keepsPlace)
            layer.pop();
        return layer.front();
    }

    // From `next` on, the records on the path wait for each other, and one has to give up its place: a link that lies
    // below its ends rises, or else what another actor refers to comes down. Returns how much of the path then goes on,
    // or nothing if none has a place, so that the references themselves form a circle.
    std::optional<std::size_t> giveWay(const Record* next)
    {
        Record* lowered = nullptr;
        std::size_t length = 0;
        const Record* awaited = next;
        for (std::size_t i = m_path.size(); i-- > 0;) {
            Record* const waiting = m_path[i];
            if (nextBefore(*waiting) != awaited) // what it waited for has come down meanwhile
                return i + 1;
            if (waiting->mayRise && waiting->keepsPlace) {
                waiting->keepsPlace = false;
                return i;
            }
            if (!lowered && waiting->references.back() != awaited) {
                lowered = waiting->references.back();
                length = i + 1;
            }
            if (waiting == next || (lowered && !waiting->mayRise))
                break;
            awaited = waiting;
        }
        if (!lowered)
            return {};
        lowered->keepsPlace = lowered->mayRise = false;
        return length;
    }

    std::unordered_map<const ZenActor*, unsigned int>& m_numbers; // first the places in m_records
    const ZenKey* m_ownNumber;
    std::deque<Record> m_records;
    std::unordered_map<unsigned int, std::queue<Record*>> m_layers;
    std::vector<Record*> m_path; // each waits for the next one
    std::vector<const ZenActor*> m_ordered;
};

} // namespace

ZenOStream::ZenOStream(std::ostream& out) :
    m_out(out), m_numbers(std::make_unique<ZenOStreamNumbers>()),
    m_format(std::make_unique<ZenClassicFormat>(out, std::max(out.precision(), kFewestDigits)))
{
}

ZenOStream::~ZenOStream() = default;

void ZenOStream::clean()
{
    *m_numbers = {};
    m_depth = 0;
}

void ZenOStream::header(unsigned long is2d)
{
    constexpr int version = 1;
    m_out << "% Zentor " << version << ' ' << ZenDate() << '\n' << className() << (is2d ? " 2d\n" : " 3d\n");
}

void ZenOStream::write(unsigned int count, const ZenActor** actors, unsigned long is2d)
{
    clean();
    m_numbers->inFile = true;
    header(is2d);
    if (is2d)
        m_out << "defaultSize = " << m_defaultSize << '\n';

    const RecordOrder order(m_numbers->actors, actors, count);
    m_out << "cardinal = " << order.actors().size() << '\n';
    for (const ZenActor* actor : order.actors())
        write(actor);
    clean();
}

void ZenOStream::write(const ZenActor* actor)
{
    const char* const name = actor->className();
    if (!name) {
        ZenError("ZenOStream::write : The class of an actor is not registered.\n");
        m_out.setstate(std::ios::failbit); // the file could not be read again, so writing must not seem to succeed
        return;
    }
    m_out << tabulation() << name << ' ';
    writeIndex(actor);
    m_out << " {\n";
    deeper();
    actor->write(*this);
    shallower();
    m_out << tabulation() << "}\n";
}

void ZenOStream::eof()
{
    m_out << '\n';
    writeComments("Do not modify or delete the last line (Zentor plugins).", 1);
    m_out << "% EOF\n";
}

const char* ZenOStream::className() const
{
    return "ZenStream";
}

const char* ZenOStream::tabulation() const
{
    static constexpr char tabs[] = "\t\t\t\t\t\t\t\t\t\t";
    constexpr int most = sizeof tabs - 1;
    return tabs + most - (m_depth >= 0 ? std::min<int>(m_depth, most) : most);
}

void ZenOStream::writeIndex(const ZenActor* actor)
{
    std::intptr_t number = 0;
    if (const auto found = m_numbers->actors.find(actor); found != m_numbers->actors.end())
        number = found->second;
    else if (const ZenKey* own = ownNumber(); actor && own)
        number = reinterpret_cast<std::intptr_t>(actor->getUserProperty(own));
    m_out << ' ' << number << ' ';
}

void ZenOStream::writeComments(const char* text, unsigned long indented)
{
    m_out << (indented ? tabulation() : "\t") << "% " << text << '\n';
}

ZenOStream& ZenOStream::operator<<(std::ostream& (*manipulator)(std::ostream&))
{
    m_out << manipulator;
    return *this;
}
