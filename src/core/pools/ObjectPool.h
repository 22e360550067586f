#pragma once

#include <functional>
#include <iterator>
#include <list>
#include <optional>
#include <stdexcept>
#include <utility>

namespace TovixEngine {

template <class T>
struct ObjectPoolNode;
template <class T>
using ObjectPoolList = std::list<ObjectPoolNode<T>>;
/// The place of an object in a pool: it stays valid while the object moves between the free and the lent ones.
template <class T>
using ObjectPoolPlace = typename ObjectPoolList<T>::iterator;

template <class T>
struct ObjectPoolNode {
    T object;
    /// The list in which the node is now.
    const ObjectPoolList<T>* list;
};

/// Lends objects that were made in advance and takes them back. T is a reference to an object: Ref, std::shared_ptr.
/// Lending and returning create and destroy nothing, and what was returned longest ago is lent first.
template <class T>
class ObjectPool {
public:
    using DInternalAlloc = std::function<T()>;
    using DInternalFree = std::function<void(const T&)>;

    /// The lent objects, oldest first. The caller may return each object when he is given it.
    class ActiveWalk;

    /// Without a function to make them, the pool lends empty references.
    ObjectPool(int size, DInternalAlloc internalAllocFn, DInternalFree internalFreeFn)
        : ObjectPool(std::move(internalAllocFn), std::move(internalFreeFn)) {
        Size(size);
    }
    virtual ~ObjectPool() = default;
    ObjectPool(const ObjectPool&) = delete;
    ObjectPool& operator=(const ObjectPool&) = delete;

    /// An empty reference when nothing is free.
    T Allocate() {
        if (_freeList.empty()) return T();
        Move(_freeList.begin(), _freeList, _activeList);
        return _activeList.back().object;
    }
    /// Nothing happens for an object that is not lent out by this pool.
    void Free(const T& obj) {
        if (!obj) return;
        if (const auto node = GetActiveListNode(obj)) FreeNode(*node);
    }
    /// Takes back those lent longest ago.
    void FreeOldest(int count) {
        for (; count > 0 && !_activeList.empty(); --count) FreeNode(_activeList.begin());
    }
    void FreeSome(const std::function<bool(const T&)>& wantFreePred) {
        if (!wantFreePred) return;
        for (auto node = _activeList.begin(); IsIn(_activeList, node);) {
            const auto current = node++;
            if (wantFreePred(current->object)) FreeNode(current);
        }
    }
    void FreeAll() {
        while (!_activeList.empty()) FreeNode(_activeList.begin());
    }

    int Size() const { return FreeCount() + ActiveCount(); }
    /// Makes more objects, or disposes of some: free ones first, then those lent last, whoever holds them.
    void Size(int newSize) {
        const int current = Size();
        if (newSize > current) {
            InternalAllocateObjects(newSize - current);
        } else {
            InternalFreeObjects(current - newSize);
        }
    }
    int FreeCount() const { return static_cast<int>(_freeList.size()); }
    int ActiveCount() const { return static_cast<int>(_activeList.size()); }

    const ObjectPoolList<T>& ActiveList() const { return _activeList; }
    ActiveWalk ActiveObjects() { return ActiveWalk(_activeList); }

protected:
    /// An empty pool, for a subclass that must be complete before it is filled.
    ObjectPool(DInternalAlloc internalAllocFn, DInternalFree internalFreeFn)
        : _internalAlloc(std::move(internalAllocFn)), _internalFree(std::move(internalFreeFn)) {}

    /// Told the place of a new object.
    virtual void InitListNode(ObjectPoolPlace<T>) {}
    /// Told that the object is about to leave the pool.
    virtual void DropListNode(ObjectPoolPlace<T>) {}
    virtual std::optional<ObjectPoolPlace<T>> GetActiveListNode(const T& obj) {
        for (auto node = _activeList.begin(); node != _activeList.end(); ++node) {
            if (node->object == obj) return node;
        }
        return std::nullopt;
    }

    /// False too when the node was returned while a walk was about to reach it.
    static bool IsIn(const ObjectPoolList<T>& list, ObjectPoolPlace<T> node) {
        return node != list.end() && node->list == &list;
    }

private:
    void Move(ObjectPoolPlace<T> node, ObjectPoolList<T>& from, ObjectPoolList<T>& to) {
        to.splice(to.end(), from, node);
        node->list = &to;
    }
    void FreeNode(ObjectPoolPlace<T> objNode) { Move(objNode, _activeList, _freeList); }

    void InternalAllocateObjects(int numObjects) {
        for (; numObjects > 0; --numObjects) {
            ObjectPoolList<T> made;
            made.push_back({_internalAlloc ? _internalAlloc() : T(), &_freeList});
            InitListNode(made.begin());
            _freeList.splice(_freeList.end(), made);
        }
    }
    void InternalFreeObjects(int numObjects) {
        for (ObjectPoolList<T>* list : {&_freeList, &_activeList}) {
            for (; numObjects > 0 && !list->empty(); --numObjects) {
                if (_internalFree) _internalFree(list->back().object);
                DropListNode(std::prev(list->end()));
                list->pop_back();
            }
        }
    }

    ObjectPoolList<T> _freeList;
    ObjectPoolList<T> _activeList;
    DInternalAlloc _internalAlloc;
    DInternalFree _internalFree;
};

template <class T>
class ObjectPool<T>::ActiveWalk {
public:
    class Iterator {
    public:
        using value_type = T;
        using difference_type = std::ptrdiff_t;

        Iterator(ObjectPoolList<T>& list, ObjectPoolPlace<T> node) : _list(&list) { Enter(node); }
        const T& operator*() const { return _node->object; }
        Iterator& operator++() {
            Enter(_next);
            return *this;
        }
        bool operator==(const Iterator& other) const { return _node == other._node; }

    private:
        /// Remembers the next object before this one is handed out, as it may be returned at once.
        void Enter(ObjectPoolPlace<T> node) {
            _node = IsIn(*_list, node) ? node : _list->end();
            _next = _node == _list->end() ? _node : std::next(_node);
        }

        ObjectPoolList<T>* _list;
        ObjectPoolPlace<T> _node;
        ObjectPoolPlace<T> _next;
    };

    explicit ActiveWalk(ObjectPoolList<T>& list) : _list(&list) {}
    Iterator begin() const { return {*_list, _list->begin()}; }
    Iterator end() const { return {*_list, _list->end()}; }

private:
    ObjectPoolList<T>* _list;
};

/// An item that remembers its place in its pool.
template <class T>
class IObjectPoolFFItem {
public:
    virtual ~IObjectPoolFFItem() = default;
    /// Where the pool keeps the item's place; empty while no pool has the item.
    virtual std::optional<ObjectPoolPlace<T>>& _pObjectPoolListNode() = 0;
};

/// A pool whose items know their place, so that returning one needs no search. Returning an item that is not lent out
/// by this pool throws and changes nothing.
template <class T>
class ObjectPoolFF final : public ObjectPool<T> {
public:
    ObjectPoolFF(int size, typename ObjectPool<T>::DInternalAlloc internalAllocFn,
                 typename ObjectPool<T>::DInternalFree internalFreeFn)
        : ObjectPool<T>(std::move(internalAllocFn), std::move(internalFreeFn)) {
        this->Size(size);
    }
    ~ObjectPoolFF() override {
        // Whoever still holds an item may hand it to another pool.
        this->FreeAll();
        for (int i = this->FreeCount(); i > 0; --i) {
            if (const T obj = this->Allocate()) obj->_pObjectPoolListNode().reset();
        }
    }

protected:
    void InitListNode(ObjectPoolPlace<T> node) override {
        if (!node->object) throw std::invalid_argument("ObjectPoolFF: an item is missing");
        node->object->_pObjectPoolListNode() = node;
    }
    void DropListNode(ObjectPoolPlace<T> node) override {
        if (node->object) node->object->_pObjectPoolListNode().reset();
    }
    std::optional<ObjectPoolPlace<T>> GetActiveListNode(const T& obj) override {
        const auto place = obj->_pObjectPoolListNode();
        if (!place || (*place)->list != &this->ActiveList()) {
            throw std::invalid_argument("ObjectPoolFF: the item is not lent out by this pool");
        }
        return place;
    }
};

}  // namespace TovixEngine
