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

    // Adds a rectangle of this size. `position` is its middle, relative to that of its parent; without a parent, Root is taken.
    RectTransform& AddRect(std::string name, Vector2 position = {}, Vector2 size = {100, 100}, RectTransform* parent = nullptr);
    template <class T> T* Add(std::string name, Vector2 position = {}, Vector2 size = {100, 100}, RectTransform* parent = nullptr) {
        return AddRect(std::move(name), position, size, parent).GetSceneObject().AddComponent<T>();
    }

    // Adds an EventSystem: from here on, elements on Surface get the events of fingers, mouse and keys. A nested canvas needs a
    // CanvasCaster of its own.
    EventSystem* AddEvents();

    static constexpr Vector2 Middle{667, 375};  // of the screen, in pixels

    Canvas* Surface = nullptr;
    CanvasScaler* Scaler = nullptr;
    Camera* Eye = nullptr;
    RectTransform* Root = nullptr;
};
