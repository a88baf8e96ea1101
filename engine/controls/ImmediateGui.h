#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Texts and buttons on top of everything else on the screen, for developers. They need no objects and no layout: an
// ImmediateGuiHook asks for them anew in every pass. Places are in pixels from the top left corner of the screen.
class ImmediateGui {
public:
    void Label(const Rect& place, std::string_view text, int fontSize = 14, const Color& color = Color::White);
    // Returns true in a single pass: after a finger that went down on the button was lifted on it.
    bool Button(const Rect& place, std::string_view text);
    // A button that is as wide as its text. The first one is in the top left corner, each further one below the one before.
    bool Button(std::string_view text);

    // All texts that are shown now, in the order of drawing.
    static const std::vector<std::string>& Texts();

    // Phase 15 of a frame. The drawing pass runs before the picture is drawn, and collects what to show. The press pass runs
    // after that, if a finger was lifted: so what a button changes is laid out in the next frame, before it is drawn.
    static void RunDrawingPass();
    static void RunPressPass();

private:
    explicit ImmediateGui(std::optional<Vector2> liftedAt) : m_LiftedAt(liftedAt) {}
    void CallHooks();

    std::optional<Vector2> m_LiftedAt;  // only set in the press pass
    float m_NextTop;                    // the upper edge of the next button without a place
};

// For behaviours, as a second base class. OnGui is called in every pass while the behaviour is active and enabled.
class ImmediateGuiHook {
public:
    virtual void OnGui(ImmediateGui& gui) = 0;

protected:
    ImmediateGuiHook();
    virtual ~ImmediateGuiHook();
};
