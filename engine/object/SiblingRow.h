#pragma once

#include <cstddef>
#include <vector>

class SceneObject;

// Objects beside one another, in their order. Each remembers about where it stands, and the shorter side closes up when one
// leaves: so a row of tens of thousands can be taken away one by one, from either end.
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
    void Move(int from, int to);  // those between close up

private:
    std::size_t PlaceOf(const SceneObject& object) const;
    void CloseGap();

    std::vector<SceneObject*> m_Places;
    std::ptrdiff_t m_First = 0;  // those before it have left
};
