#pragma once

namespace VoronoiQuillon {

// Part of the beach line: an arc, or the point between two.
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
    // Goes to where it is when the sweep line is at this height.
    virtual void CalculatePosition(float line) = 0;

protected:
    ~TreeNode() = default;
};

}  // namespace VoronoiQuillon
