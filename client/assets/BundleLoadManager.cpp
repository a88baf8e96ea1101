#include "client/assets/BundleLoadManager.h"

#include "client/framework/AppConst.h"
#include "engine/base/Text.h"
#include "engine/base/Errors.h"
#include "engine/object/SceneObject.h"

std::string BundleLoadManager::FullABNameToShortABName(std::string_view packName) {
    return Replace(packName.substr(packName.rfind('/') + 1), AppConst::ExtName, "");
}

SceneObject* BundleLoadManager::InstantiateObject(const Object* original, std::string name, Transform* parent) {
    if (!original)
        return nullptr;
    const auto* const object = dynamic_cast<const SceneObject*>(original);
    if (!object)
        throw TypeError(original->Name() + " is no template of a scene object.");
    SceneObject* const copy = SceneObject::Copy(object);
    copy->SetName(std::move(name));
    Transform& place = copy->GetTransform();
    if (parent)
        place.SetParent(parent);
    place.SetLocalScale({1, 1, 1});
    place.SetLocalPosition({});
    place.SetLocalRotation(Quaternion::Identity);
    return copy;
}
