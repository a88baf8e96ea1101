#pragma once

#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"
#include "engine/model/AnimationClip.h"
#include "engine/model/NumberField.h"
#include "engine/object/Ref.h"

#include <cstdint>
#include <span>
#include <vector>

class Component;
class SceneObject;
class Transform;

// A clip's value for a field of a component. Only set after the posing, since setters may run code of the game.
struct FieldChange {
    Ref<Component> Target;
    NumberField Field;
    float Value;

    void Make() const;  // sets the field; exceptions are logged
};

// Brings the nodes of one model to where clips have them, and mixes clips that play at the same time.
class ModelPose {
public:
    // One clip's part in the pose. Parts of a higher layer cover lower ones as far as their weight goes.
    class Part {
    public:
        Use<AnimationClip> Clip;
        float Moment = 0;
        float Weight = 1;
        int Layer = 0;

    private:
        friend class ModelPose;
        std::vector<std::uint16_t> m_Nodes, m_Fields;  // for each node and field of the clip: its index in the pose, or NotThere
        std::uint32_t m_Search = 0;
        bool m_IsComplete = false;
    };

    // Searches the model for the nodes and fields of the part's clip: once, and again after something that was found has been
    // destroyed. Has to be called for all parts before each Show.
    void Bind(SceneObject& model, Part& part);
    // Like Bind, for a clip that starts: looks again for nodes and fields that were missing, as they may have been added since.
    void BindAgain(SceneObject& model, Part& part);

    // Remembers the present pose. Show mixes it in where no layer's clips have a total weight of 1 or more.
    void Hold();
    // Forgets the remembered pose. Show remembers the present one when it next needs one.
    void LetGo();

    // Poses the model, and adds to `changes` what is to be set in components. The parts have to be sorted by layer, lowest first.
    void Show(std::span<Part* const> parts, std::vector<FieldChange>& changes);

private:
    using Value = AnimationClip::Value;
    static constexpr std::uint16_t NotThere = 0xffff;

    struct Node {
        Ref<Transform> At;
        Value Held[3];  // position, rotation, scale
        bool IsHeld = false;
        void Hold();
    };
    struct Field {
        Ref<Component> Target;
        NumberField Number;
        float Held = 0;
        bool IsHeld = false;
        float Now = 0, Sum = 0, Weight = 0;
        bool IsDriven = false;
        void Hold();
    };
    struct Mixture;
    static std::vector<Mixture> s_Mixtures;  // one for each node; shared, as models are posed one after the other

    std::uint16_t PlaceOf(Transform* node);
    std::uint16_t PlaceOf(Component* component, const NumberField& field);
    Transform* FindNode(std::uint16_t place);
    Field* FindField(std::uint16_t place);
    void ShowOne(const Part& part, std::vector<FieldChange>& changes);
    void Add(const Part& part);
    void CloseLayer();

    std::vector<Node> m_Nodes;
    std::vector<Field> m_Fields;
    std::uint32_t m_Search = 1;  // raised when something that was found has been destroyed: then all parts search again
    bool m_MissesSomething = false;
};
