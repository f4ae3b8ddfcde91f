#pragma once

class ZenDialog;
class ZenReliefLabel;
class ZenStringList;
class ZenTextField;

void _ZenPlaceAtPointer_(ZenDialog* dialog);                       // with its middle there, if the screen has room
void _ZenFitToLabel_(ZenDialog* dialog, ZenReliefLabel* question); // with room for the buttons below

// The title of a text field, which stands below the list, if there is one.
void _ZenSetPromptText_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list, const char* prompt);
void _ZenClearAnswer_(ZenDialog* dialog, ZenTextField* field, ZenStringList* list); // and what is selected in the list
