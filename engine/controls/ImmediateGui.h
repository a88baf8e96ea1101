#pragma once

#include "engine/math/Color.h"
#include "engine/math/Rect.h"

#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Texts and buttons on top of the finished screen, for developers. Nothing has to be set up: whoever wants some asks for
// them anew in every pass. Places are pixels from the top left.
class ImmediateGui {
public:
    void Label(const Rect& place, std::string_view text, int fontSize = 14, const Color& color = Color::White);
    // True in the one pass in which a finger that went down on it has been lifted on it.
    bool Button(const Rect& place, std::string_view text);
    // As large as its text needs; each below the one before, from the top left corner on.
    bool Button(std::string_view text);

    // All texts that are shown now, in the order of drawing.
    static const std::vector<std::string>& Texts();

    // Phase 15 of a frame. The first pass runs before the picture is drawn, and collects what to show. The second one
    // runs after it, if a button may have been pressed: so what the press changes is laid out before it is drawn.
    static void RunDrawingPass();
    static void RunPressPass();

private:
    explicit ImmediateGui(std::optional<Vector2> liftedAt) : m_LiftedAt(liftedAt) {}
    void CallHooks();

    std::optional<Vector2> m_LiftedAt;  // only set in the press pass
    float m_NextTop;                    // the upper edge of the next button without a place
};

// For behaviours, as a second base. Called in every pass in which they are active and enabled.
class ImmediateGuiHook {
public:
    virtual void OnGui(ImmediateGui& gui) = 0;

protected:
    ImmediateGuiHook();
    virtual ~ImmediateGuiHook();
};
