#pragma once

#include <cstddef>
#include <vector>

class SceneObject;

// The children of one object, or the roots of a scene, in order. Each object remembers roughly where it is, and
// removing one shifts the shorter side of the row: so removing tens of thousands one by one is fast from either end.
class SiblingRow {
public:
    auto begin() const { return m_Places.begin() + m_First; }
    auto end() const { return m_Places.end(); }
    int Count() const { return static_cast<int>(m_Places.size() - m_First); }
    SceneObject* operator[](int index) const { return m_Places[m_First + index]; }

    void Reserve(int count) { m_Places.reserve(m_First + count); }
    void Add(SceneObject& object);
    void Remove(const SceneObject& object);
    void Clear();
    int IndexOf(const SceneObject& object) const;
    void Move(int from, int to);  // shifts the objects between the two places

private:
    std::size_t PlaceOf(const SceneObject& object) const;
    void CloseGap();

    std::vector<SceneObject*> m_Places;
    std::ptrdiff_t m_First = 0;  // entries before this index are unused
};
