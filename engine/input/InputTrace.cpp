/*
 * Reads a file with one JSON object per line, each naming a frame and the input due in it, and
 * plays it back. Read turns each line into functions through ReadActions, and reports mistakes
 * with file and line number before anything is played. The functions are kept sorted by frame, and
 * Play, called from Input::BeginFrame, runs those that are due. Most of them go through InputFeed
 * like real input; "dpi" and "pause" act on Screen and App directly.
 */
#include "engine/input/InputTrace.h"

#include "engine/base/Files.h"
#include "engine/base/Json.h"
#include "engine/device/App.h"
#include "engine/device/Screen.h"
#include "engine/input/InputFeed.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <limits>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <utility>

namespace {

// One line of the file. It notes which members were looked for: ExpectNoMore refuses all others, which must be mistakes.
class Line {
public:
    // Errors from here and from the other methods name no place in the file; Read adds it.
    explicit Line(std::string_view text) : m_Json(Json::Parse(text)) {
        if (!m_Json.IsObject())
            throw std::runtime_error("not a JSON object");
    }

    const Json* Find(const char* name) {
        const Json* const value = m_Json.Find(name);
        if (value)
            m_Read.push_back(name);
        return value;
    }

    // A missing member gives null, but one of the wrong form throws, so that a mistake isn't taken
    // for absence.
    template <std::size_t N> std::optional<std::array<float, N>> Numbers(const char* name) {
        const Json* const value = Find(name);
        if (!value)
            return std::nullopt;
        std::array<float, N> numbers;
        if (!value->IsArray() || value->Count() != N)
            Refuse(name, "must be " + std::to_string(N) + " numbers");
        for (std::size_t i = 0; i < N; ++i)
            numbers[i] = Number(name, (*value)[i]);
        return numbers;
    }
    std::optional<Vector2> Point(const char* name) {
        const auto numbers = Numbers<2>(name);
        return numbers ? std::optional(Vector2{(*numbers)[0], (*numbers)[1]}) : std::nullopt;
    }
    // Whether the member is just true. "up" can be a position instead.
    bool HasTrue(const char* name) {
        // A member of another kind isn't noted here: Point can still read it, and otherwise
        // ExpectNoMore refuses it. So "cancel": 1 is an error, while "cancel": false is accepted
        // and does nothing.
        const Json* const value = m_Json.Find(name);
        return value && value->GetKind() == Json::Kind::Bool && Find(name)->Bool();
    }

    static float Number(const char* name, const Json& value) {
        if (value.GetKind() != Json::Kind::Integer && value.GetKind() != Json::Kind::Real)
            Refuse(name, "must be a number");
        // A number such as 1e40 fits a double but becomes infinite as a float, and is refused.
        const auto number = static_cast<float>(value.Real());
        if (!std::isfinite(number))
            Refuse(name, "is too large");
        return number;
    }
    static std::int64_t Integer(const char* name, const Json& value) {
        if (value.GetKind() != Json::Kind::Integer)
            Refuse(name, "must be a whole number");
        return value.Integer();
    }
    static std::string Text(const char* name, const Json& value) {
        if (!value.IsText())
            Refuse(name, "must be a text");
        return std::string(value.Text());
    }

    // Goes by m_Read, so it must be called after everything that reads from this line.
    void ExpectNoMore() const {
        for (const JsonMember& member : m_Json.Members())
            if (std::ranges::find(m_Read, member.Name) == m_Read.end())
                Refuse(member.Name, "doesn't belong here");
    }
    [[noreturn]] static void Refuse(std::string_view member, std::string_view why) {
        throw std::runtime_error("\"" + std::string(member) + "\" " + std::string(why));
    }

private:
    Json m_Json;
    std::vector<std::string> m_Read;
};

using Actions = std::vector<std::function<void()>>;

// Within the line's frame, the finger goes down, moves and lifts in this order, however the
// members are arranged. One line with "down", "move" and "up" is a whole swipe.
void ReadTouch(Line& line, std::int64_t finger, Actions& actions) {
    if (const auto at = line.Point("down"))
        actions.push_back([=] { InputFeed::FingerDown(finger, *at); });
    if (const auto to = line.Point("move"))
        actions.push_back([=] { InputFeed::FingerMove(finger, *to); });
    if (line.HasTrue("up"))
        actions.push_back([=] { InputFeed::FingerUp(finger); });
    else if (const auto at = line.Point("up"))
        actions.push_back([=] { InputFeed::FingerUp(finger, *at); });
    if (line.HasTrue("cancel"))
        actions.push_back([=] { InputFeed::FingerCancel(finger); });
}

// The button matters for "down" and "up" only; a move is the same with each of them. There is no
// "cancel" for the mouse, so ExpectNoMore refuses it.
void ReadMouse(Line& line, const std::string& name, Actions& actions) {
    constexpr std::pair<std::string_view, PointerButton> buttons[] = {
        {"left", PointerButton::Left}, {"right", PointerButton::Right}, {"middle", PointerButton::Middle}};
    const auto* const found = std::ranges::find(buttons, name, [](const auto& entry) { return entry.first; });
    if (found == std::end(buttons))
        Line::Refuse("mouse", "must be left, right or middle");
    const PointerButton button = found->second;
    if (const auto at = line.Point("down"))
        actions.push_back([=] { InputFeed::MouseDown(button, *at); });
    if (const auto to = line.Point("move"))
        actions.push_back([=] { InputFeed::MouseMove(*to); });
    if (line.HasTrue("up"))
        actions.push_back([=] { InputFeed::MouseUp(button); });
    else if (const auto at = line.Point("up"))
        actions.push_back([=] { InputFeed::MouseUp(button, *at); });
}

void ReadKey(Line& line, const std::string& name, Actions& actions) {
    const auto key = Keyboard::FindKey(name);
    if (!key)
        Line::Refuse("key", "is unknown: " + name);
    KeyEvent event{.Key = *key};
    if (const Json* const with = line.Find("with"))
        for (const Json& modifier : with->Elements()) {
            constexpr std::pair<std::string_view, bool KeyEvent::*> modifiers[] = {
                {"Shift", &KeyEvent::Shift}, {"Control", &KeyEvent::Control}, {"Alt", &KeyEvent::Alt}, {"Command", &KeyEvent::Command}};
            const std::string wanted = Line::Text("with", modifier);
            const auto* const found = std::ranges::find(modifiers, wanted, [](const auto& entry) { return entry.first; });
            if (found == std::end(modifiers))
                Line::Refuse("with", "takes Shift, Control, Alt and Command");
            event.*found->second = true;
        }
    // With neither or both of them true, the key goes down and up in the same frame. With just
    // one, only that half happens, so a key can be held over several frames by two lines.
    const bool onlyDown = line.HasTrue("down"), onlyUp = line.HasTrue("up");
    if (!onlyUp || onlyDown)
        actions.push_back([=] { InputFeed::Key(event); });
    // The action above has its own copy of the event, so this changes only the second one.
    event.Kind = KeyEvent::What::KeyUp;
    if (!onlyDown || onlyUp)
        actions.push_back([=] { InputFeed::Key(event); });
}

// Nothing takes effect here. The order of these blocks is the order in which the line's actions
// happen, so a "key" comes before a "text" of the same line.
Actions ReadActions(Line& line) {
    Actions actions;
    if (const Json* const finger = line.Find("touch"))
        ReadTouch(line, Line::Integer("touch", *finger), actions);
    if (const Json* const button = line.Find("mouse"))
        ReadMouse(line, Line::Text("mouse", *button), actions);
    if (const auto steps = line.Point("wheel"))
        actions.push_back([=] { InputFeed::MouseWheel(*steps); });
    if (const Json* const key = line.Find("key"))
        ReadKey(line, Line::Text("key", *key), actions);
    // Line::Text runs now, when the function is made, not when it is called: a value of the wrong
    // kind is thus reported while the file is read.
    if (const Json* const value = line.Find("text"))
        actions.push_back([text = Line::Text("text", *value)] { InputFeed::Text(text); });
    if (const Json* const value = line.Find("composition"))
        actions.push_back([text = Line::Text("composition", *value)] { InputFeed::Composition(text); });
    if (const Json* const value = line.Find("command"))
        actions.push_back([name = Line::Text("command", *value)] {
            InputFeed::Key({.Kind = KeyEvent::What::Command, .CommandName = name});
        });
    // Each axis becomes an action of its own, and the axis can have any name.
    if (const Json* const axes = line.Find("axes"))
        for (const JsonMember& axis : axes->Members())
            actions.push_back([name = axis.Name, value = Line::Number("axes", axis.Value)] { InputFeed::Axis(name, value); });
    if (const auto g = line.Numbers<3>("acceleration"))
        actions.push_back([=] { InputFeed::Acceleration({(*g)[0], (*g)[1], (*g)[2]}); });
    if (const Json* const dpi = line.Find("dpi"))
        actions.push_back([value = Line::Number("dpi", *dpi)] { Screen::SetDpi(value); });
    if (const Json* const seconds = line.Find("pause"))
        actions.push_back([value = Line::Number("pause", *seconds)] { App::PauseFor(value); });
    return actions;
}

}  // namespace

InputTrace InputTrace::Read(const std::string& file) {
    InputTrace trace;
    const std::string text = Files::ReadText(file);
    int number = 1;
    for (std::size_t start = 0; start < text.size(); ++number) {
        // Without another line break, find returns npos, and the minimum is the end of the text.
        // For "a\nb", the lines end at 1 and 3, and a start of 4 stops the loop.
        const std::size_t end = std::min(text.find('\n', start), text.size());
        const std::string_view content(text.data() + start, end - start);
        // Moved on before the blank line is skipped, or the loop would stay there forever. Blank
        // lines still count in number, as they do in an editor.
        start = end + 1;
        if (content.find_first_not_of(" \t\r") == std::string_view::npos)
            continue;
        try {
            Line line(content);
            const Json* const frame = line.Find("frame");
            // A missing frame becomes 0 and is refused together with all numbers below 1.
            const std::int64_t due = frame ? Line::Integer("frame", *frame) : 0;
            // The upper limit makes the cast to int below exact.
            if (due < 1 || due > std::numeric_limits<int>::max())
                Line::Refuse("frame", "must be the number of a frame, from 1 on");
            for (std::function<void()>& action : ReadActions(line))
                trace.m_Steps.push_back({static_cast<int>(due), std::move(action)});
            // Comes after ReadActions, which notes the members it knows. The steps already added
            // don't matter if this throws, because the whole trace is dropped.
            line.ExpectNoMore();
        } catch (const std::exception& error) {
            throw std::runtime_error(file + ":" + std::to_string(number) + ": " + error.what());
        }
    }
    // Lines may stand in any order of frames. The sort is stable, so steps of one frame keep the
    // order of the file, and a press stays ahead of its release.
    std::ranges::stable_sort(trace.m_Steps, {}, &Step::Frame);
    return trace;
}

// Expects frames in rising order; m_Next only moves forward, so no step happens twice. With steps
// for frames 3, 5 and 5, Play(4) runs the first and Play(5) the other two. Steps for frames that
// were already over when playing began happen in the first call.
void InputTrace::Play(int frame) {
    while (m_Next < m_Steps.size() && m_Steps[m_Next].Frame <= frame)
        m_Steps[m_Next++].Happen();
}
