#pragma once

#include "engine/object/Behaviour.h"

template <class T> class Class;

// One server in the login screen's list. Its object is named with the server's number.
class UIServerItem final : public Behaviour {
public:
    static inline int serverItemId = 0;  // the number of the server that was clicked last

    // For OnClick of the button. Bind it before OnServerItemButtonClick, which takes the clicked server.
    void OnToggleServerItemClick();

private:
    static const Class<UIServerItem> s_Class;
};
