#pragma once

#include "engine/controls/ImmediateGui.h"
#include "engine/object/Behaviour.h"

#include <deque>
#include <memory>
#include <mutex>
#include <string>

// Shows game masters the latest lines of the log, over everything, until they close the viewer. LuaHelper.ShowLogForGM() opens it. With a
// "log_view_flag" of 1 in debug.json, so do five quick taps or clicks in the lower left corner of the screen. Lines that were logged
// earlier aren't shown.
class LogViewer final : public Behaviour, public ImmediateGuiHook {
public:
    static void Show();        // opens the LogViewer
    static void ShowOnTaps();  // shows the viewer if its opening taps end in this frame

    void OnCreated() override;
    void OnDestroyed() override;
    void OnGui(ImmediateGui& gui) override;

private:
    static const Class<LogViewer> s_Class;

    // Shared with the listener of the log: any thread may add a line, even while the viewer is being destroyed.
    struct Lines {
        std::mutex Mutex;
        std::deque<std::string> Latest;
    };
    std::shared_ptr<Lines> m_Lines = std::make_shared<Lines>();
    int m_Listener = 0;
};
