#pragma once

// Scripts hear of every row that comes, goes or is filled, and may change the list then. Whoever goes through its rows asks after
// each whether that has happened:
//
//     const auto isOver = m_Turn.Begin();
//     for (int i = begin; i < end && !isOver(); ++i)
//         ShowItem(i);
//
// All that changes the list begins a turn, and does itself what is left to do.
class Turn {
public:
    // A part of the one under way.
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
