#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// One server in the login screen's list. Its object is named with the server's number.
class UIServerItem final : public Behaviour {
public:
    static inline int serverItemId = 0;  // of the one that was clicked last

    // Bound to the click, in front of whoever reads the number.
    void OnToggleServerItemClick();

private:
    static const Class<UIServerItem> s_Class;
};
