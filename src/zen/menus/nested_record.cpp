/*
 * Writes an actor's record in braces, indented one level deeper, and reads one back, reporting a
 * wrong closing character by ZenError().
 */
#include "menus/nested_record.h"

#include "foundation/lexis.h"

#include <zen/report.h>

#include <ostream>

void ZenWriteNested(ZenOStream& out, const ZenActor* actor)
{
    out.out() << "{\n";
    out.deeper();
    out.write(actor);
    out.shallower();
    out.out() << out.tabulation() << '}';
}

bool ZenReadNested(ZenIStream& in, const char* className, std::unique_ptr<ZenActor>& actor)
{
    actor.reset(in.read());
    const char end = ZenReadEnd(in.in());
    return end == '}' || ZenError("%s :Bad end separator (%c %c)\n", className, end, '}');
}
