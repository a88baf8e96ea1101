#pragma once

#include "engine/draw/Camera.h"
#include "engine/object/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/CanvasScaler.h"
#include "engine/ui/RectTransform.h"
#include "tests/Print.h"

#include <gmock/gmock.h>

#include <string>

class EventSystem;

// A user interface as the game makes it: a canvas that carries its camera, 1334 x 750 units, and a root for panels.
class UiTest : public testing::Test {
protected:
    UiTest();

    // A rectangle of this size with its middle so far from the middle of its parent; without one, of the panel root.
    RectTransform& AddRect(std::string name, Vector2 position = {}, Vector2 size = {100, 100}, RectTransform* parent = nullptr);
    template <class T> T* Add(std::string name, Vector2 position = {}, Vector2 size = {100, 100}, RectTransform* parent = nullptr) {
        return AddRect(std::move(name), position, size, parent).GetSceneObject().AddComponent<T>();
    }

    // From here on, what is on the screen hears of fingers, mouse and keys.
    EventSystem* AddEvents();

    static constexpr Vector2 Middle{667, 375};  // of the screen, in pixels

    Canvas* Surface = nullptr;
    CanvasScaler* Scaler = nullptr;
    Camera* Eye = nullptr;
    RectTransform* Root = nullptr;
};
