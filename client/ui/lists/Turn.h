#pragma once

// Scripts are called for every row that comes, goes or is filled, and may change the list then. So a loop over the rows checks after
// each one whether that has happened:
//
//     const auto isOver = m_Turn.Begin();
//     for (int i = begin; i < end && !isOver(); ++i)
//         ShowItem(i);
//
// Every function that changes the list begins a new turn and shows all rows itself. So loops of earlier turns can just end.
class Turn {
public:
    // For a part of the present turn: returns a function that is true once another turn has begun.
    auto Join() const {
        return [this, turn = m_Count] { return turn != m_Count; };
    }
    auto Begin() {
        ++m_Count;
        return Join();
    }

private:
    int m_Count = 0;
};
