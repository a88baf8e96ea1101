#pragma once

#include "client/framework/messages/View.h"
#include "engine/controls/ImmediateGui.h"

#include <string>
#include <vector>

// Shows developers a few hints, and the text that came with the latest of these messages: "UpdateMessage", "UpdateExtract",
// "UpdateDownload" and "UpdateProgress".
class AppView final : public View, public ImmediateGuiHook {
public:
    void OnCreated() override;
    void OnMessage(const IMessage& message) override;
    void OnGui(ImmediateGui& gui) override;

    void UpdateMessage(const std::string& text) { m_StatusText = text; }
    void UpdateExtract(const std::string& text) { m_StatusText = text; }
    void UpdateDownload(const std::string& text) { m_StatusText = text; }
    void UpdateProgress(const std::string& text) { m_StatusText = text; }

private:
    static const Class<AppView> s_Class;
    static std::vector<std::string> ListenedMessages();

    std::string m_StatusText;
};
