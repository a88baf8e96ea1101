#include "client/words/TrieNode.h"

TrieNode& TrieNode::Add(char16_t unit) {
    std::unique_ptr<TrieNode>& node = m_values[unit];
    if (!node)
        node = std::make_unique<TrieNode>();
    return *node;
}

const TrieNode* TrieNode::TryGetValue(char16_t unit) const {
    const auto node = m_values.find(unit);
    return node == m_values.end() ? nullptr : node->second.get();
}
