// The file of recorded events: two lines of comment, the number of events, and each event on a line of its own.

#include "foundation/lexis.h"

#include <zen/director.h>
#include <zen/player.h>
#include <zen/report.h>
#include <zen/view.h>

#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>

namespace {

// load compares the first line with this text exactly, so a change here makes files that were
// saved earlier unreadable.
constexpr const char* kFirstLine = "//ZenEvents";

// False when the line is damaged, or when its view does not exist now.
bool readLine(const std::string& line, const ZenDirector* director, const ZenView*& view, ZenEvent& event)
{
    std::istringstream in(line);
    // The classic locale keeps numbers readable whatever locale the program has set, just as save
    // writes them.
    in.imbue(std::locale::classic());
    char opening, closing;
    std::string name;
    // The brackets may be any two characters that are not blank. The name is the rest of the line,
    // so it may contain blanks: "< ... > main view" gives "main view".
    if (!(in >> opening >> event >> closing) || !std::getline(in >> std::ws, name))
        return false;
    // Drops blanks at the end, and the carriage return of a file with DOS line ends, which would
    // spoil the search by name.
    name.erase(name.find_last_not_of(" \t\r") + 1);
    view = director->view(name.c_str());
    return view != nullptr;
}

} // namespace

std::ostream& operator<<(std::ostream& out, ZenEvent& event)
{
    // Puts the fields that depend on the type between the time and the coordinates. Without such
    // fields, a pointer move becomes type, time, rootX, rootY, x, y.
    const auto write = [&](auto... fields) {
        out << static_cast<unsigned int>(event.type) << ' ' << event.time;
        ((out << ' ' << fields), ...);
        out << ' ' << event.rootX << ' ' << event.rootY << ' ' << event.x << ' ' << event.y;
    };
    switch (event.type) {
    case ZenKeyUp:
    case ZenKeyDown:
    case ZenButtonDown:
    case ZenButtonUp:
    case ZenButtonDragged:
        write(event.code, event.modifiers);
        break;
    case ZenMultiClick:
        write(event.code, event.count);
        break;
    case ZenPointerMoved:
        write();
        break;
    // Events of other types leave no text at all.
    default:
        break;
    }
    return out;
}

// Reads the fields in the order in which operator<< writes them, so the two must change together.
std::istream& operator>>(std::istream& in, ZenEvent& event)
{
    unsigned int type = 0;
    in >> type >> event.time;
    switch (type) {
    case ZenKeyUp:
    case ZenKeyDown:
    case ZenButtonDown:
    case ZenButtonUp:
    case ZenButtonDragged:
        in >> event.code >> event.modifiers;
        break;
    case ZenMultiClick:
        in >> event.code >> event.count;
        break;
    case ZenPointerMoved:
        event.code = 0;
        break;
    default:
        // The failed stream makes readLine return false, and load then skips just this line.
        ZenError("Unknown event type: %u", type);
        in.setstate(std::ios::failbit);
        return in;
    }
    event.type = static_cast<ZenEventType>(type);
    return in >> event.rootX >> event.rootY >> event.x >> event.y;
}

// Without events no file is made or overwritten. Times are saved relative to the first event: 5000
// and 5200 become 0 and 200.
unsigned long ZenEventPlayer::save(const char* file) const
{
    if (!m_events.first)
        return 0;
    std::ofstream out(file);
    if (!out)
        return ZenError("ZenEventPlayer::save. Couldn't open '%s'", file);

    // Another locale could group digits, and 1200 written as "1,200" would not be read back as one
    // number.
    out.imbue(std::locale::classic());
    out << kFirstLine << "\n//" << ZenDate() << '\n' << m_events.length() << '\n';
    const unsigned int first = static_cast<const ZenEventStruct*>(m_events.first->value)->event.time;
    for (const ZenLink* link = m_events.first; link; link = link->next) {
        const auto* record = static_cast<const ZenEventStruct*>(link->value);
        // A copy, so that the record in the list keeps its own time.
        ZenEvent event = record->event;
        event.time -= first;
        out << "< " << event << " > " << record->name << '\n';
    }
    // Closing writes out what is still buffered, so the test after it also notices a disk that is
    // full.
    out.close();
    if (!out)
        return ZenError("ZenEventPlayer::save. Couldn't write '%s'", file);
    return 1;
}

// Comes out as 1 even if some lines were skipped. start() runs before the file is opened, so it
// has taken effect even when the result is 0.
unsigned long ZenEventPlayer::load(ZenDirector* director, const char* file)
{
    start();
    std::ifstream in(file);
    if (!in)
        return ZenError("ZenEventPlayer::load. Couldn't open '%s'", file);

    if (ZenReadLine(in) != kFirstLine)
        return 0;
    ZenReadLine(in); // the date
    // A line that holds no number counts as 0 events. A skipped event line still uses up one of
    // the count, and a count that is too large ends at the break.
    for (unsigned long count = std::strtoul(ZenReadLine(in).c_str(), nullptr, 10); count > 0; --count) {
        const std::string line = ZenReadLine(in >> std::ws);
        if (!in)
            break;
        const ZenView* view;
        ZenEvent event;
        if (readLine(line, director, view, event))
            m_events.append(new ZenEventStruct(view, event));
    }
    return 1;
}
