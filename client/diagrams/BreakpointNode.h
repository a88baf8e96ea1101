/*
 * Makes a Breakpoint usable as an inner node of the tree: position calls go to the Breakpoint,
 * while the links are plain pointers that are not deleted here. Setting a child doesn't set that
 * child's parent, so both directions have to be linked, as SetChildren in EventTree does.
 */
#pragma once

#include "client/diagrams/Breakpoint.h"
#include "client/diagrams/TreeNode.h"

namespace VoronoiQuillon {

// The node of a Breakpoint in the EventTree. It always has two children.
class BreakpointNode final : public TreeNode {
public:
    explicit BreakpointNode(Breakpoint* breakpoint) : m_Breakpoint(breakpoint) {}

    Breakpoint* GetBreakpoint() const { return m_Breakpoint; }
    // Lets the node keep its place in the tree when one of the neighbouring arcs changes.
    void SetBreakpoint(Breakpoint* breakpoint) { m_Breakpoint = breakpoint; }

    float GetX() const override { return m_Breakpoint->getX(); }
    float GetY() const override { return m_Breakpoint->getY(); }
    TreeNode* LChild() const override { return m_LChild; }
    void SetLChild(TreeNode* child) override { m_LChild = child; }
    void SetRChild(TreeNode* child) override { m_RChild = child; }
    TreeNode* RChild() const override { return m_RChild; }
    TreeNode* Parent() const override { return m_Parent; }
    void SetParent(TreeNode* parent) override { m_Parent = parent; }
    // Has to run before GetX is compared with a site, because the point moves with the line. If
    // the arcs don't meet, the earlier position stays.
    void CalculatePosition(float line) override { m_Breakpoint->CalculateBreakpoint(line); }

private:
    Breakpoint* m_Breakpoint;
    TreeNode* m_LChild = nullptr;
    TreeNode* m_RChild = nullptr;
    TreeNode* m_Parent = nullptr;
};

}  // namespace VoronoiQuillon
