#include "engine/controls/ImmediateGui.h"

#include "engine/device/Screen.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/SortingLayers.h"
#include "engine/input/Input.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Lifecycle.h"
#include "engine/text/TextGenerator.h"

#include <cmath>
#include <limits>
#include <memory>
#include <utility>

namespace {

constexpr Vector2 FirstPlace{10, 10};
constexpr int ButtonFontSize = 24;
constexpr float ButtonHeight = 48, ButtonMargin = 20, ButtonSpacing = 8;
constexpr Color Plate{0.12f, 0.13f, 0.16f, 0.8f}, PlateHeld{0.3f, 0.33f, 0.4f, 0.9f};

// One thing on the screen: a text, or the plate behind the text of a button.
struct Element {
    DrawPiece Piece;
    TextGenerator Generator;  // keeps the texture with the text's glyphs alive
};

// What the last drawing pass has collected.
struct Shown {
    std::vector<std::unique_ptr<Element>> Elements;  // kept for the next pass
    DrawList List;
    std::size_t Used = 0;
    std::vector<std::string> Texts;
};
Shown* s_Shown = nullptr;  // created by a drawing pass, deleted with the last ImmediateGuiHook
std::vector<ImmediateGuiHook*> s_Hooks;
std::optional<Vector2> s_HeldAt;  // where the finger that is now on the screen went down

Vector2 FromTopLeft(Vector2 screenPoint) { return {screenPoint.x, static_cast<float>(Screen::Height()) - screenPoint.y}; }

Element& NextElement() {
    if (s_Shown->Used == s_Shown->Elements.size())
        s_Shown->Elements.push_back(std::make_unique<Element>());
    return *s_Shown->Elements[s_Shown->Used++];
}

constexpr std::size_t MostLetters = 0x3FFF;  // each has four vertices, whose indices have 16 bits

void Show(Element& element, Vector2 origin, std::vector<Vertex> corners, Texture* picture) {
    corners.resize(std::min(corners.size(), 4 * MostLetters));
    std::vector<std::uint16_t> triangles;
    for (std::size_t first = 0; first < corners.size(); first += 4)
        for (const std::size_t corner : {0, 1, 2, 2, 3, 0})
            triangles.push_back(static_cast<std::uint16_t>(first + corner));
    element.Piece.SetGeometry(std::move(corners), std::move(triangles));
    element.Piece.SetPlacement(Matrix::Placement(FromTopLeft(origin), {}));
    element.Piece.SetLook({.Shows = picture});
}

void ShowText(const Rect& place, std::string_view text, const TextSettings& settings) {
    text = text.substr(0, MostLetters);  // all of a long log line would take seconds in each frame
    // Glyphs are only sharp on whole pixels. All of them are whole pixels away from this point, which is rounded below.
    const Vector2 origin = place.Position() + Scale({settings.Pivot.x, 1 - settings.Pivot.y}, place.Size());
    Element& element = NextElement();
    element.Generator.Generate(text, settings);
    std::vector<Vertex> corners = element.Generator.Vertices();
    corners.resize(corners.size() - 4);  // the last four are never drawn
    Show(element, {std::round(origin.x), std::round(origin.y)}, std::move(corners), element.Generator.GlyphTexture());
    s_Shown->Texts.emplace_back(text);
}

void ShowPlate(const Rect& place, const Color& color) {
    std::vector<Vertex> corners;
    for (const Vector2 corner : {Vector2{0, 0}, {place.width, 0}, {place.width, -place.height}, {0, -place.height}})
        corners.push_back({.Position = corner, .Color = color});
    Show(NextElement(), place.Position(), std::move(corners), nullptr);
}

TextSettings SettingsFor(const Rect& place, int fontSize, const Color& color, TextAlignment alignment) {
    return {.UsedFont = Font::Default(),
            .FontSize = fontSize,
            .TextColor = color,
            .Alignment = alignment,
            .RichText = false,
            .Downwards = VerticalOverflow::Overflow,
            .Extents = place.Size(),
            .Pivot = alignment == TextAlignment::UpperLeft ? Vector2{0, 1} : Vector2{0.5f, 0.5f}};
}

}  // namespace

ImmediateGuiHook::ImmediateGuiHook() { s_Hooks.push_back(this); }

ImmediateGuiHook::~ImmediateGuiHook() {
    std::erase(s_Hooks, this);
    if (s_Hooks.empty())
        delete std::exchange(s_Shown, nullptr);
}

const std::vector<std::string>& ImmediateGui::Texts() {
    static const std::vector<std::string> none;
    return s_Shown ? s_Shown->Texts : none;
}

void ImmediateGui::RunDrawingPass() {
    if (s_Hooks.empty())
        return;
    if (!s_Shown)
        s_Shown = new Shown;
    if (Input::WasPressed())
        s_HeldAt = FromTopLeft(Input::PointerPosition());
    s_Shown->Used = 0;
    s_Shown->Texts.clear();
    ImmediateGui(std::nullopt).CallHooks();

    std::vector<DrawPiece*> pieces;
    for (std::size_t i = 0; i < s_Shown->Used; ++i)
        pieces.push_back(&s_Shown->Elements[i]->Piece);
    s_Shown->List.SetPieces(std::move(pieces));
    s_Shown->List.Place = DrawList::Where::Overlay;
    s_Shown->List.SortingLayer = SortingLayers::Names().back();
    s_Shown->List.SortingOrder = std::numeric_limits<int>::max();
}

void ImmediateGui::RunPressPass() {
    if (!s_HeldAt || !Input::WasReleased())
        return;
    if (Input::Touches().front().Phase == TouchPhase::Ended)
        ImmediateGui(FromTopLeft(Input::PointerPosition())).CallHooks();
    s_HeldAt.reset();
}

void ImmediateGui::CallHooks() {
    m_NextTop = FirstPlace.y;
    // Goes through a copy: hooks may create and destroy others. Destroyed ones stay in memory until the next removal phase.
    for (ImmediateGuiHook* hook : std::vector(s_Hooks)) {
        auto* const behaviour = dynamic_cast<Behaviour*>(hook);
        if (!behaviour || behaviour->IsDestroyed() || !behaviour->IsActiveAndEnabled())
            continue;
        try {
            hook->OnGui(*this);
        } catch (...) {
            Lifecycle::ReportError(*behaviour, "OnGui");
        }
    }
}

void ImmediateGui::Label(const Rect& place, std::string_view text, int fontSize, const Color& color) {
    if (!m_LiftedAt)
        ShowText(place, text, SettingsFor(place, fontSize, color, TextAlignment::UpperLeft));
}

bool ImmediateGui::Button(const Rect& place, std::string_view text) {
    const bool isHeld = s_HeldAt && place.Contains(*s_HeldAt);
    if (m_LiftedAt) {
        // Where buttons overlap, only the first one is pressed.
        const bool isPressed = isHeld && place.Contains(*m_LiftedAt);
        if (isPressed)
            s_HeldAt.reset();
        return isPressed;
    }
    ShowPlate(place, isHeld ? PlateHeld : Plate);
    ShowText(place, text, SettingsFor(place, ButtonFontSize, Color::White, TextAlignment::MiddleCenter));
    return false;
}

bool ImmediateGui::Button(std::string_view text) {
    const TextSettings settings = SettingsFor({}, ButtonFontSize, Color::White, TextAlignment::UpperLeft);
    const float width = TextGenerator::PreferredWidth(text, settings) + 2 * ButtonMargin;
    const Rect place{FirstPlace.x, m_NextTop, width, ButtonHeight};
    m_NextTop += ButtonHeight + ButtonSpacing;
    return Button(place, text);
}
