#pragma once

class ZenDialog;
class ZenReliefLabel;
class ZenStage;
class ZenStringList;
class ZenTextField;

// Reads the actors of a window, and gives the window the size that was saved. When there is no such file, the user is
// told where it is expected.
bool _ZenReadLayout_(ZenStage* window, const char* file);

void _ZenPlaceAtPointer_(ZenDialog* dialog); // with its middle at the pointer, if the screen has room
void _ZenFitToLabel_(ZenDialog* dialog, ZenReliefLabel* question); // with room for the buttons below

// Sets the title of a text field. If there is a list, the field stands below the list.
void _ZenSetPromptText_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list, const char* prompt);
// Whether the dialog was hidden while nobody was typing. It has been answered then, even if an application's own
// apply() or cancel() leaves out those of the class.
bool _ZenWasLeft_(const ZenDialog* dialog);
// Gives the text field the focus, and selects its text from `start` on: what the user types replaces that.
void _ZenOfferAnswer_(ZenDialog* dialog, ZenTextField* field, int start);
// Clears the text field and ends the selection in the list.
void _ZenClearAnswer_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list);
