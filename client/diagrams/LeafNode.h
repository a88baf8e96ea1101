#pragma once

#include "client/diagrams/TreeItem.h"
#include "client/diagrams/TreeNode.h"
#include "client/diagrams/VectorNode.h"

namespace VoronoiQuillon {

class BreakpointNode;
class CircleEvent;

// An arc of the beach line, as a leaf of the EventTree.
class LeafNode final : public TreeNode {
public:
    explicit LeafNode(TreeItem* item) : m_ListItem(item) {}

    TreeItem* GetListItem() const { return m_ListItem; }
    // The queued event that ends this arc, if there is one.
    CircleEvent* GetDisappearEvent() const { return m_DisappearEvent; }
    void SetDisappearEvent(CircleEvent* event) { m_DisappearEvent = event; }
    // The point at its right end; the last arc has none.
    BreakpointNode* GetBreakpointNode() const { return m_BreakpointNode; }
    void SetBreakpointNode(BreakpointNode* node) { m_BreakpointNode = node; }

    float GetX() const override { return m_ListItem->GetNode()->x(); }
    float GetY() const override { return m_ListItem->GetNode()->y(); }
    TreeNode* LChild() const override { return nullptr; }
    void SetLChild(TreeNode*) override {}
    void SetRChild(TreeNode*) override {}
    TreeNode* RChild() const override { return nullptr; }
    TreeNode* Parent() const override { return m_Parent; }
    void SetParent(TreeNode* parent) override { m_Parent = parent; }
    void CalculatePosition(float) override {}

private:
    TreeItem* m_ListItem;
    CircleEvent* m_DisappearEvent = nullptr;
    TreeNode* m_Parent = nullptr;
    BreakpointNode* m_BreakpointNode = nullptr;
};

}  // namespace VoronoiQuillon
