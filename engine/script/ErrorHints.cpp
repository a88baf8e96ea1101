/*
 * Keeps the latest note of each of two kinds, stamped with its frame, and picks the one that fits
 * when an error's text comes in. A newer note replaces the older one of its kind.
 */
#include "engine/script/ErrorHints.h"

#include "engine/frame/Clock.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <utility>

namespace {

struct Hint {
    std::string Error, Text;
    int Frame = -1;

    // A note stops fitting once the frame count moves on, so nothing has to clear it.
    bool Fits(std::string_view error) const { return Frame == Clock::FrameCount() && error.find(Error) != error.npos; }
};

Hint s_NotFound, s_Because;

}  // namespace

void ErrorHints::NotFound(std::string what) { s_NotFound = {"nil", std::move(what), Clock::FrameCount()}; }

Component* ErrorHints::FindComponent(SceneObject& object, const ClassInfo& type) {
    Component* const component = object.GetComponent(type);
    if (!component)
        NotFound("\"" + object.Name() + "\" has no " + type.Name + ".");
    return component;
}

void ErrorHints::Because(std::string error, std::string why) { s_Because = {std::move(error), std::move(why), Clock::FrameCount()}; }

std::string ErrorHints::About(std::string_view error) {
    // Because wins, as its note names the error's text; NotFound's fits whatever text contains
    // "nil".
    return s_Because.Fits(error) ? s_Because.Text : s_NotFound.Fits(error) ? "Just before: " + s_NotFound.Text : "";
}
