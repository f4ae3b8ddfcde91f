#pragma once

class ZenDirector;

// Dialogs belong to whoever made them, on the stack for example, and may outlive their director. When it closes, those
// that are open end as cancelled, while all that they may look at is there, and in the end each lets go of what is the
// director's.
void ZenCancelDialogs(const ZenDirector* director);
void ZenReleaseDialogs(const ZenDirector* director);
