// Writes the head of a file, its numbered records and its end.

#include "foundation/classic_format.h"
#include "stream/line.h"
#include "stream/numbers.h"

#include <zen/actor.h>
#include <zen/report.h>
#include <zen/table.h>

#include <algorithm>
#include <cstdint>

namespace {

// The property of actors that an application has numbered itself. Such actors have their record elsewhere.
const ZenKey* ownNumber()
{
    return ZenGetKey("P_num", 0);
}

// Numbers an actor and all actors that it refers to. References come before the actor, except where they form a circle.
class Numbering {
public:
    explicit Numbering(std::unordered_map<const ZenActor*, unsigned int>& numbers) :
        m_numbers(numbers), m_ownNumber(ownNumber())
    {
    }

    void add(ZenActor* actor)
    {
        m_pending.push_back({actor, false});
        while (!m_pending.empty()) { // no recursion, since a chain of references may be as long as the file
            const Step step = m_pending.back();
            m_pending.pop_back();
            if (step.referencesAreDone) {
                m_ordered.push_back(step.actor);
                m_numbers[step.actor] = static_cast<unsigned int>(m_ordered.size());
            } else if (!isNumbered(step.actor) && m_numbers.try_emplace(step.actor, 0).second) {
                m_pending.push_back({step.actor, true});
                addReferences(step.actor);
            }
        }
    }

    const std::vector<const ZenActor*>& ordered() const { return m_ordered; }

private:
    struct Step {
        ZenActor* actor;
        bool referencesAreDone;
    };

    bool isNumbered(const ZenActor* actor) const { return m_ownNumber && actor->hasUserProperty(m_ownNumber); }

    void addReferences(ZenActor* actor)
    {
        const std::size_t first = m_pending.size();
        const auto add = [](ZenActor* reference, void* pending) {
            if (reference)
                static_cast<std::vector<Step>*>(pending)->push_back({reference, false});
        };
        actor->mapReferences(add, &m_pending);
        std::reverse(m_pending.begin() + static_cast<std::ptrdiff_t>(first), m_pending.end());
    }

    std::unordered_map<const ZenActor*, unsigned int>& m_numbers;
    const ZenKey* m_ownNumber;
    std::vector<Step> m_pending; // the next step is the last
    std::vector<const ZenActor*> m_ordered;
};

} // namespace

ZenOStream::ZenOStream(std::ostream& out) :
    m_out(out), m_numbers(std::make_unique<ZenOStreamNumbers>()), m_format(std::make_unique<ZenClassicFormat>(out))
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

    Numbering numbering(m_numbers->actors);
    for (unsigned int i = 0; i < count; ++i)
        numbering.add(const_cast<ZenActor*>(actors[i]));
    m_out << "cardinal = " << numbering.ordered().size() << '\n';
    for (const ZenActor* actor : numbering.ordered())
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
