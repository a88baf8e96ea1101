#pragma once

#include "client/framework/messages/Controller.h"
#include "engine/base/Errors.h"
#include "engine/object/Class.h"
#include "engine/object/SceneObject.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

// Where code finds the long-lived managers by name, and sends messages.
class Facade {
public:
    virtual ~Facade() = default;

    virtual void RegisterCommand(std::string_view name, CommandType type);
    virtual void RemoveCommand(std::string_view name);
    virtual bool HasCommand(std::string_view name);
    void RegisterMultiCommand(CommandType type, const std::vector<std::string>& names);
    void RemoveMultiCommand(const std::vector<std::string>& names);
    void SendMessageCommand(std::string_view name, const ScriptValue& body = {});

    // Returns the manager of that name. The first call looks for the component on the active objects of the loaded scenes, and moves
    // its object below GameManagerObject. If there is none, it adds the component to GameManagerObject. It throws MissingReference
    // when GameManagerObject is null.
    template <class T> T* AddManager(std::string_view name) { return Cast<T>(AddManager(name, Class<T>::Info()), name); }
    Object* AddManager(std::string_view name, const ClassInfo& type);
    // Registers a manager, unless there is one of this name.
    void AddManager(std::string_view name, Object* manager);
    // Null when there is no manager of that name. Throws a TypeError when it is of another class.
    template <class T> T* GetManager(std::string_view name) { return Cast<T>(FindManager(name), name); }
    // Also destroys the component, but not its object.
    void RemoveManager(std::string_view name);

    // The scene's object "GameManager", or null.
    static SceneObject* GameManagerObject();

protected:
    Facade() = default;

private:
    static Object* FindManager(std::string_view name);
    template <class T> static T* Cast(Object* manager, std::string_view name) {
        T* const cast = dynamic_cast<T*>(manager);
        if (manager && !cast)
            throw TypeError("The manager " + std::string(name) + " is of another class.");
        return cast;
    }

    static inline Ref<SceneObject> s_GameManagerObject;
    static inline std::map<std::string, Ref<Object>, std::less<>> s_Managers;
};

class AppFacade final : public Facade {
public:
    static AppFacade& Instance();

    // Runs StartUpCommand, which makes all managers. Later calls do nothing.
    void StartUp();
};
