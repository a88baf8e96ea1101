#pragma once

#include <memory>
#include <unordered_map>

// Words that begin alike, as a tree: a node for each character, with one below it for each that may follow.
struct TrieNode {
    ~TrieNode();

    TrieNode& Add(char16_t unit);  // the node of that character, made if it is missing
    const TrieNode* TryGetValue(char16_t unit) const;  // null when no word goes on like this

    bool m_end = false;  // a word ends here
    std::unordered_map<char16_t, std::unique_ptr<TrieNode>> m_values;
};
