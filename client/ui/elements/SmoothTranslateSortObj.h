#pragma once

#include "engine/object/Behaviour.h"

#include "engine/math/Vector.h"

class RectTransform;
template <class T> class Class;

// Lays the elements in its object out as a row of cards, from left to right. Scripts call SmoothTranslateSort when
// cards were added, removed, shown or hidden.
class SmoothTranslateSortObj final : public Behaviour {
public:
    // Moves the cards to their places at once, or lets them glide there.
    void SmoothTranslateSort(bool immediate);

private:
    static const Class<SmoothTranslateSortObj> s_Class;

    void Place(RectTransform& card, const Vector3& target, bool immediate) const;

    float m_cardOffset = -640;
    float m_cardWidth = 148;
};
