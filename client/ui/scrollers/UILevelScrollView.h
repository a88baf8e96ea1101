#pragma once

#include "engine/object/Behaviour.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

class SceneObject;
class UIWarpContent;
template <class T> class Class;

// Fills the UIWarpContent on its object or below it with fifty items, one for each level, which all look like their template.
class UILevelScrollView final : public Behaviour {
public:
    class Item {
    public:
        explicit Item(std::string name) : itemName(std::move(name)) {}

        const std::optional<std::string>& Name() const { return itemName; }
        void destroy() { itemName.reset(); }

    private:
        std::optional<std::string> itemName;
    };

    std::vector<Item> itemList;

    void OnStarted() override;

private:
    static const Class<UILevelScrollView> s_Class;

    void FillItem(SceneObject*, int) {}

    Ref<UIWarpContent> warpContent;
};
