#include "client/tools/LogViewer.h"

#include "client/config/DebugConfig.h"
#include "client/framework/MyComponentCtrl.h"
#include "engine/device/Screen.h"
#include "engine/input/Input.h"
#include "engine/log/Log.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <algorithm>

namespace {

constexpr float Top = 60, LineHeight = 20;
constexpr std::size_t MostLines = 30, MostBytes = 1000;

// The last of five quick taps in the lower left corner.
bool IsOpeningTap(const Touch& touch) {
    const float corner = static_cast<float>(Screen::Height()) / 6;
    return touch.Phase == TouchPhase::Began && touch.TapCount == 5 && touch.Position.x < corner && touch.Position.y < corner;
}

}  // namespace

void LogViewer::Show() {
    if (!SceneObject::FindComponent<LogViewer>())
        MyComponentCtrl::Attach<LogViewer>("_LogViewer", false, nullptr, false, true);
}

void LogViewer::ShowOnTaps() {
    if (std::ranges::any_of(Input::Touches(), IsOpeningTap) && DebugConfig::Ask(&DebugConfig::LogViewFlag) != 0)
        Show();
}

void LogViewer::OnCreated() {
    m_Listener = Log::AddListener([lines = m_Lines](const Log::Entry& entry) {
        const std::string line = Log::LineOf(entry);
        const std::lock_guard lock(lines->Mutex);
        lines->Latest.emplace_back(line, 0, std::min(line.find('\n'), MostBytes));  // only the entry's first line
        if (lines->Latest.size() > MostLines)
            lines->Latest.pop_front();
    });
}

void LogViewer::OnDestroyed() { Log::RemoveListener(m_Listener); }

void LogViewer::OnGui(ImmediateGui& gui) {
    if (gui.Button({10, 10, 120, 40}, "Close"))
        return Destroy(&GetSceneObject());
    const std::deque<std::string> latest = [this] {  // a copy, since drawing may log, too
        const std::lock_guard lock(m_Lines->Mutex);
        return m_Lines->Latest;
    }();
    float y = Top;
    for (const std::string& line : latest) {
        gui.Label({10, y, static_cast<float>(Screen::Width()) - 20, LineHeight}, line);
        y += LineHeight;
    }
}

const Class<LogViewer> LogViewer::s_Class("LogViewer", [](Builder<LogViewer>& c) { c.Base<Behaviour>(); });
