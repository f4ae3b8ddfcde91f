#pragma once

// Chains of cells joined by `next`, as lists and association lists have them.

// Takes the cell that `place` points to out of its chain.
template<class Cell>
Cell* detachCell(Cell*& place)
{
    Cell* cell = place;
    place = cell->next;
    cell->next = nullptr;
    return cell;
}

// Where the next cell of the chain is to go.
template<class Cell>
Cell*& chainEnd(Cell*& head)
{
    Cell** end = &head;
    while (*end)
        end = &(*end)->next;
    return *end;
}

// A cell's destructor takes along all that follows it, so each is deleted alone: a long chain must not nest as many
// calls.
template<class Cell>
void deleteChain(Cell*& head)
{
    while (head)
        delete detachCell(head);
}
