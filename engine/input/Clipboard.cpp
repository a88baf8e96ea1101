/*
 * Copies and pastes text through SDL while its video part runs, and through a string in memory
 * otherwise.
 */
#include "engine/input/Clipboard.h"

#include <SDL.h>

#include <memory>

namespace {

std::string s_Text;

bool HasSystem() { return SDL_WasInit(SDL_INIT_VIDEO) != 0; }

}  // namespace

std::string Clipboard::Text() {
    if (!HasSystem())
        return s_Text;
    // SDL returns a copy that the caller has to free.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
}

void Clipboard::SetText(const std::string& text) {
    s_Text = text;
    if (HasSystem())
        SDL_SetClipboardText(text.c_str());
}
