/*
 * Stores a row in one vector that may have unused entries at its front, so the first object is at
 * m_First. The m_Place of an object is only a hint, which may be outdated after Remove or Move;
 * PlaceOf starts there and corrects it.
 */
#include "engine/object/SiblingRow.h"

#include "engine/object/SceneObject.h"

#include <algorithm>

void SiblingRow::Add(SceneObject& object) {
    object.m_Place = m_Places.size();
    m_Places.push_back(&object);
}

void SiblingRow::Remove(const SceneObject& object) {
    const auto first = m_Places.begin() + m_First;
    const auto place = m_Places.begin() + PlaceOf(object);
    // Of 10 objects, removing index 7 shifts those behind it. Removing index 2 shifts the two
    // before it back by one and widens the gap.
    if (place - first >= m_Places.end() - place) {
        m_Places.erase(place);
        return;
    }
    std::move_backward(first, place, place + 1);
    ++m_First;
    if (m_First > Count())
        CloseGap();
}

void SiblingRow::CloseGap() {
    m_Places.erase(m_Places.begin(), m_Places.begin() + m_First);
    m_First = 0;
    for (std::size_t i = 0; i < m_Places.size(); ++i)
        m_Places[i]->m_Place = i;
}

void SiblingRow::Clear() {
    m_Places.clear();
    m_First = 0;
}

int SiblingRow::IndexOf(const SceneObject& object) const { return static_cast<int>(PlaceOf(object)) - static_cast<int>(m_First); }

void SiblingRow::Move(int from, int to) {
    const auto first = m_Places.begin() + m_First;
    // Moving 1 to 3 turns A B C D into A C D B.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
}

// Searches in both directions from where the object was found last.
std::size_t SiblingRow::PlaceOf(const SceneObject& object) const {
    // The object must be in this row, as only finding it ends the search. From a hint of 5, it
    // tries 5, 6, 4, 7, 3.
    const std::size_t first = m_First, count = m_Places.size();
    const std::size_t last = std::clamp(object.m_Place, first, count - 1);
    std::size_t before = last + 1, after = last;
    while (true) {
        if (before > first && m_Places[--before] == &object)
            return object.m_Place = before;
        if (after + 1 < count && m_Places[++after] == &object)
            return object.m_Place = after;
    }
}
