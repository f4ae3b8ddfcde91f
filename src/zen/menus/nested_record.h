#pragma once

#include <zen/actor.h>
#include <zen/stream.h>

#include <memory>

// A record may hold the record of another actor, in braces.

void ZenWriteNested(ZenOStream& out, const ZenActor* actor); // with both braces

// Reads what follows the opening brace. `actor` is null if nothing could be read. Returns false if the closing brace is
// missing.
bool ZenReadNested(ZenIStream& in, const char* className, std::unique_ptr<ZenActor>& actor);
