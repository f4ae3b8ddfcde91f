#pragma once

// What a printed document defines before its first page, in the order in which the definitions need each other.
extern const char kPostScriptProlog[];
