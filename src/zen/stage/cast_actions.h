#pragma once

class ZenActor;
class ZenCast;

void ZenSelectAll(ZenCast* cast);
void ZenDeleteSelection(ZenCast* cast);
void ZenDuplicateSelection(ZenCast* cast, void (*move)(ZenActor*)); // which takes each copy to its place
void ZenReport(const ZenCast* cast, const char* what);              // on actors, makeups and colours
