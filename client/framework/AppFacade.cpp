/*
 * Hands commands to the one Controller and keeps a table of managers by name, which is static and
 * so shared by all facades. AddManager fills the table, reusing a component before it makes one,
 * and RemoveManager takes entries out.
 */
#include "client/framework/AppFacade.h"

#include "client/framework/messages/NotiConst.h"
#include "engine/object/Behaviour.h"
#include "engine/object/Class.h"

AppFacade& AppFacade::Instance() {
    // Never deleted, so it still exists while static objects are destroyed at exit.
    static auto* const instance = new AppFacade;
    return *instance;
}

void AppFacade::StartUp() {
    SendMessageCommand(NotiConst::START_UP);
    // Done after the command has run: without it, a second call would run the command again.
    RemoveMultiCommand({NotiConst::START_UP});
}

void Facade::RegisterCommand(std::string_view name, CommandType type) { Controller::Instance().RegisterCommand(name, type); }

void Facade::RemoveCommand(std::string_view name) { Controller::Instance().RemoveCommand(name); }

bool Facade::HasCommand(std::string_view name) { return Controller::Instance().HasCommand(name); }

void Facade::RegisterMultiCommand(CommandType type, const std::vector<std::string>& names) {
    for (const std::string& name : names)
        RegisterCommand(name, type);
}

void Facade::RemoveMultiCommand(const std::vector<std::string>& names) {
    for (const std::string& name : names)
        RemoveCommand(name);
}

void Facade::SendMessageCommand(std::string_view name, const ScriptValue& body) {
    Controller::Instance().ExecuteCommand(Message(std::string(name), body));
}

SceneObject* Facade::GameManagerObject() {
    // A failed search leaves the reference null, so the next call searches again.
    if (!s_GameManagerObject)
        s_GameManagerObject = SceneObject::Find("GameManager");
    return s_GameManagerObject.Get();
}

Object* Facade::AddManager(std::string_view name, const ClassInfo& type) {
    if (Object* const present = FindManager(name))
        return present;
    SceneObject* const home = GameManagerObject();
    // Checked before the search, so without a home even a component that exists elsewhere isn't
    // registered.
    if (!home)
        ThrowMissingReference();
    Component* manager = SceneObject::FindComponent(type);
    if (!manager)
        manager = home->AddComponent(type);
    else if (&manager->GetSceneObject() != home)  // home may have the component already, under another manager's name
        manager->GetSceneObject().SetParent(home);
    // The name may still have an entry whose reference gives null, which FindManager treats as
    // missing. A plain insert would keep that old entry.
    s_Managers.insert_or_assign(std::string(name), manager);
    return manager;
}

void Facade::AddManager(std::string_view name, Object* manager) {
    if (!FindManager(name))
        s_Managers.insert_or_assign(std::string(name), manager);
}

Object* Facade::FindManager(std::string_view name) {
    const auto found = s_Managers.find(name);
    return found == s_Managers.end() ? nullptr : found->second.Get();
}

void Facade::RemoveManager(std::string_view name) {
    const auto found = s_Managers.find(name);
    if (found == s_Managers.end())
        return;
    // Copied first, since erase destroys the entry.
    const Ref<Object> manager = found->second;
    s_Managers.erase(found);
    // Managers that aren't Behaviours only lose their entry.
    if (auto* const behaviour = dynamic_cast<Behaviour*>(manager.Get()))
        Destroy(behaviour);
}
