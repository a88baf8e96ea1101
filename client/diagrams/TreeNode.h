#pragma once

namespace VoronoiQuillon {

// A node of the EventTree: an arc of the beach line, or the point between two arcs.
class TreeNode {
public:
    virtual float GetX() const = 0;
    virtual float GetY() const = 0;
    virtual TreeNode* LChild() const = 0;
    virtual void SetLChild(TreeNode* child) = 0;
    virtual void SetRChild(TreeNode* child) = 0;
    virtual TreeNode* RChild() const = 0;
    virtual TreeNode* Parent() const = 0;
    virtual void SetParent(TreeNode* parent) = 0;
    // Updates the position of a point between two arcs for a sweep line at this height.
    virtual void CalculatePosition(float line) = 0;

protected:
    ~TreeNode() = default;
};

}  // namespace VoronoiQuillon
