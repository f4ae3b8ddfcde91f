#pragma once

class ZenDialog;
class ZenReliefLabel;
class ZenStringList;
class ZenTextField;

void _ZenPlaceAtPointer_(ZenDialog* dialog); // with its middle at the pointer, if the screen has room
void _ZenFitToLabel_(ZenDialog* dialog, ZenReliefLabel* question); // with room for the buttons below

// Sets the title of a text field. If there is a list, the field stands below the list.
void _ZenSetPromptText_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list, const char* prompt);
// Gives the text field the focus, and selects its text from `start` on: what the user types replaces that.
void _ZenOfferAnswer_(ZenDialog* dialog, ZenTextField* field, int start);
// Clears the text field and ends the selection in the list.
void _ZenClearAnswer_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list);
