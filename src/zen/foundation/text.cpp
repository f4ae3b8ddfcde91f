/*
 * Makes a text from a copy of the characters; null stays null.
 */
#include "foundation/copy_text.h"

#include <zen/text.h>

ZenText::ZenText(const char* text) : m_text(text ? ZenCopyText(text) : nullptr) {}
