#pragma once

#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

#include <fmt/format.h>

/// Gives the smallest item first. Equal items leave in no particular order.
template <class T>
class PriorityQueue {
public:
    void Enqueue(T item) {
        _data.push_back(std::move(item));
        for (std::size_t child = _data.size() - 1; child > 0;) {
            const std::size_t parent = (child - 1) / 2;
            if (!(_data[child] < _data[parent])) break;
            std::swap(_data[child], _data[parent]);
            child = parent;
        }
    }

    /// Throws std::out_of_range when the queue is empty.
    T Dequeue() {
        T smallest = Peek();
        if (_data.size() > 1) _data.front() = std::move(_data.back());
        _data.pop_back();
        for (std::size_t parent = 0, child = 1; child < _data.size(); child = 2 * parent + 1) {
            if (child + 1 < _data.size() && _data[child + 1] < _data[child]) ++child;
            if (!(_data[child] < _data[parent])) break;
            std::swap(_data[parent], _data[child]);
            parent = child;
        }
        return smallest;
    }

    /// Throws std::out_of_range when the queue is empty.
    const T& Peek() const {
        if (_data.empty()) throw std::out_of_range("the priority queue is empty");
        return _data.front();
    }
    int Count() const { return static_cast<int>(_data.size()); }

    std::string ToString() const {
        std::string text;
        for (const T& item : _data) text += fmt::format("{} ", item);
        return text + fmt::format("count = {}", Count());
    }
    /// Whether no item is smaller than its parent.
    bool IsConsistent() const {
        for (std::size_t child = 1; child < _data.size(); ++child) {
            if (_data[child] < _data[(child - 1) / 2]) return false;
        }
        return true;
    }

private:
    std::vector<T> _data;
};
