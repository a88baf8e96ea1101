/*
 * Builds, searches and takes down the tree of nodes, in which each node owns its children.
 */
#include "client/words/TrieNode.h"

#include <utility>
#include <vector>

// Destroys one node after the other: with a long word, recursion would overflow the stack.
TrieNode::~TrieNode() {
    std::vector<std::unique_ptr<TrieNode>> left;
    const auto takeThoseBelow = [&left](TrieNode& node) {
        // Emptying the map before its node is destroyed leaves that node's own destructor nothing
        // to do, so destructors nest only one level deep.
        for (auto& below : std::exchange(node.m_values, {}))
            left.push_back(std::move(below.second));
    };
    takeThoseBelow(*this);
    while (!left.empty()) {
        const std::unique_ptr<TrieNode> node = std::move(left.back());
        left.pop_back();
        takeThoseBelow(*node);
    }
}

TrieNode& TrieNode::Add(char16_t unit) {
    // The index operator inserts a null pointer for a new unit, which is then filled in.
    std::unique_ptr<TrieNode>& node = m_values[unit];
    if (!node)
        node = std::make_unique<TrieNode>();
    return *node;
}

const TrieNode* TrieNode::TryGetValue(char16_t unit) const {
    const auto node = m_values.find(unit);
    return node == m_values.end() ? nullptr : node->second.get();
}
