#pragma once

#include <memory>
#include <unordered_map>

// A node of a trie, the tree in which TrieFilter keeps its words: stands for a beginning that some words share, and has
// a child for each character that follows it in one of them.
struct TrieNode {
    ~TrieNode();

    TrieNode& Add(char16_t unit);  // returns the child for this character, and creates it if it is missing
    const TrieNode* TryGetValue(char16_t unit) const;  // null when no word goes on like this

    bool m_end = false;  // a word ends here
    std::unordered_map<char16_t, std::unique_ptr<TrieNode>> m_values;
};
