#pragma once

#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

namespace detail {

// The part of an OrderedMap that needs no types: a linked list of the entries in their order, and a hash table to find them.
class OrderedEntries {
protected:
    struct Link {
        Link* Previous = this;
        Link* Next = this;
    };
    struct Entry : Link {
        Entry* SameSlot = nullptr;
        std::size_t Hash = 0;
    };

    OrderedEntries() = default;
    OrderedEntries(const OrderedEntries&) = delete;
    ~OrderedEntries() { delete[] m_Slots; }

    Entry* FirstInSlot(std::size_t hash) const { return m_Slots ? m_Slots[hash & m_SlotMask] : nullptr; }
    void Insert(Entry* entry, std::size_t hash);  // as the last one
    void Remove(Entry* entry);
    void Forget();                                // all entries, without freeing them
    void Swap(OrderedEntries& other);

    Link m_Ends;  // Next is the first entry, Previous the last
    std::size_t m_Count = 0;

private:
    void Grow();

    Entry** m_Slots = nullptr;
    std::size_t m_SlotMask = 0;
};

[[noreturn]] void ThrowMissingKey();

}  // namespace detail

// A map that enumerates its entries in the order in which their keys were first set. A new value keeps the place; a key
// that was removed and is set again goes to the end. Functions are named as in std::map. Entries stay where they are in
// memory, so references and iterators are good until their own entry is removed; an entry added during an enumeration is
// still reached by it.
template <class K, class V>
class OrderedMap : detail::OrderedEntries {
public:
    using value_type = std::pair<const K, V>;

    template <bool IsConst> class Iterator {
    public:
        using iterator_category = std::bidirectional_iterator_tag;
        using value_type = OrderedMap::value_type;
        using difference_type = std::ptrdiff_t;
        using reference = std::conditional_t<IsConst, const value_type&, value_type&>;
        using pointer = std::conditional_t<IsConst, const value_type*, value_type*>;

        Iterator() = default;
        explicit Iterator(Link* link) : m_Link(link) {}
        operator Iterator<true>() const { return Iterator<true>(m_Link); }

        reference operator*() const { return static_cast<Node*>(m_Link)->Value; }
        pointer operator->() const { return &**this; }
        Iterator& operator++() {
            m_Link = m_Link->Next;
            return *this;
        }
        Iterator& operator--() {
            m_Link = m_Link->Previous;
            return *this;
        }
        Iterator operator++(int) {
            Iterator old = *this;
            ++*this;
            return old;
        }
        Iterator operator--(int) {
            Iterator old = *this;
            --*this;
            return old;
        }
        friend bool operator==(Iterator a, Iterator b) { return a.m_Link == b.m_Link; }

    private:
        friend OrderedMap;
        Link* m_Link = nullptr;
    };
    using iterator = Iterator<false>;
    using const_iterator = Iterator<true>;

    OrderedMap() = default;
    OrderedMap(std::initializer_list<value_type> entries) {
        for (const value_type& entry : entries)
            try_emplace(entry.first, entry.second);
    }
    OrderedMap(const OrderedMap& other) {
        for (const value_type& entry : other)
            try_emplace(entry.first, entry.second);
    }
    OrderedMap(OrderedMap&& other) noexcept { Swap(other); }
    OrderedMap& operator=(OrderedMap other) noexcept {
        Swap(other);
        return *this;
    }
    ~OrderedMap() { clear(); }

    iterator begin() { return iterator(m_Ends.Next); }
    iterator end() { return iterator(&m_Ends); }
    const_iterator begin() const { return const_iterator(m_Ends.Next); }
    const_iterator end() const { return const_iterator(const_cast<Link*>(&m_Ends)); }

    std::size_t size() const { return m_Count; }
    bool empty() const { return m_Count == 0; }

    // If the keys are texts, these look-ups take any type of text, without making a std::string of it.
    template <class Key> iterator find(const Key& key) { return iterator(FindLink(key)); }
    template <class Key> const_iterator find(const Key& key) const { return const_iterator(FindLink(key)); }
    template <class Key> bool contains(const Key& key) const { return FindLink(key) != &m_Ends; }
    template <class Key> V& at(const Key& key) { return const_cast<V&>(std::as_const(*this).at(key)); }
    template <class Key> const V& at(const Key& key) const {
        Link* link = FindLink(key);
        if (link == &m_Ends)
            detail::ThrowMissingKey();
        return static_cast<Node*>(link)->Value.second;
    }

    template <class Key> V& operator[](Key&& key) { return try_emplace(std::forward<Key>(key)).first->second; }
    template <class Key, class... A> std::pair<iterator, bool> try_emplace(Key&& key, A&&... arguments) {
        const std::size_t hash = HashOf(key);
        if (Node* node = FindNode(key, hash))
            return {iterator(node), false};
        Node* node = new Node(std::forward<Key>(key), std::forward<A>(arguments)...);
        Insert(node, hash);
        return {iterator(node), true};
    }
    template <class Key, class Value> std::pair<iterator, bool> insert_or_assign(Key&& key, Value&& value) {
        const std::size_t hash = HashOf(key);
        if (Node* node = FindNode(key, hash)) {
            node->Value.second = std::forward<Value>(value);
            return {iterator(node), false};
        }
        Node* node = new Node(std::forward<Key>(key), std::forward<Value>(value));
        Insert(node, hash);
        return {iterator(node), true};
    }

    // Returns the entry after the removed one.
    iterator erase(const_iterator position) {
        Link* next = position.m_Link->Next;
        Node* node = static_cast<Node*>(position.m_Link);
        Remove(node);
        delete node;
        return iterator(next);
    }
    iterator erase(iterator position) { return erase(const_iterator(position)); }
    template <class Key>
        requires(!std::is_convertible_v<const Key&, const_iterator>)
    std::size_t erase(const Key& key) {
        Link* link = FindLink(key);
        if (link == &m_Ends)
            return 0;
        erase(const_iterator(link));
        return 1;
    }
    void clear() {
        Link* link = m_Ends.Next;
        Link* const end = &m_Ends;
        if (link == end)
            return;
        // Empties the map first: the destructor of a value may use it.
        m_Ends.Previous->Next = nullptr;
        Forget();
        while (link) {
            Link* next = link->Next;
            delete static_cast<Node*>(link);
            link = next;
        }
    }

private:
    struct Node : Entry {
        template <class Key, class... A> explicit Node(Key&& key, A&&... arguments)
            : Value(std::piecewise_construct, std::forward_as_tuple(std::forward<Key>(key)),
                    std::forward_as_tuple(std::forward<A>(arguments)...)) {}
        value_type Value;
    };

    template <class Key> static std::size_t HashOf(const Key& key) {
        if constexpr (std::is_convertible_v<const K&, std::string_view>)
            return std::hash<std::string_view>()(key);
        // std::hash returns numbers and addresses as they are. Where all are multiples of 16, say, they would share a few slots:
        // the product spreads them over all.
        else
            return (std::hash<K>()(key) * 0x9e3779b97f4a7c15) >> 20;
    }
    template <class Key> Node* FindNode(const Key& key, std::size_t hash) const {
        for (Entry* entry = FirstInSlot(hash); entry; entry = entry->SameSlot)
            if (entry->Hash == hash && static_cast<Node*>(entry)->Value.first == key)
                return static_cast<Node*>(entry);
        return nullptr;
    }
    template <class Key> Link* FindLink(const Key& key) const {
        Node* node = FindNode(key, HashOf(key));
        return node ? node : const_cast<Link*>(&m_Ends);
    }
};
