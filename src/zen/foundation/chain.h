#pragma once

// Chains of cells that are joined by `next`: the inside of lists and association lists.

// Takes the cell at `place` out of its chain.
template<class Cell>
Cell* ZenDetachCell(Cell*& place)
{
    Cell* cell = place;
    place = cell->next;
    cell->next = nullptr;
    return cell;
}

// The end of the chain, where a new cell is joined.
template<class Cell>
Cell*& ZenChainEnd(Cell*& head)
{
    Cell** end = &head;
    while (*end)
        end = &(*end)->next;
    return *end;
}

// Deletes the cells one by one. The destructor of a cell deletes the rest of its chain, and a long chain would fill the
// stack with calls.
template<class Cell>
void ZenDeleteChain(Cell*& head)
{
    while (head)
        delete ZenDetachCell(head);
}
