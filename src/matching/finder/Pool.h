#pragma once

#include <algorithm>
#include <functional>
#include <mutex>
#include <stdexcept>
#include <vector>

namespace Gemvale::Core::Finder {

// Things to be used again, each at most once in it. It never makes more than it was created with; T is a pointer of
// some kind, and none is given when all are in use.
template <class T>
class Pool {
public:
    Pool(std::function<T()> createFunction, std::function<void(const T&)> resetFunction, int poolCapacity)
        : createFunction(std::move(createFunction)), resetFunction(std::move(resetFunction)) {
        CreatePoolItems(poolCapacity);
    }
    Pool(std::function<T()> createFunction, int poolCapacity)
        : Pool(std::move(createFunction), nullptr, poolCapacity) {}

    void CreatePoolItems(int numItems) {
        for (int i = 0; i < numItems; i++) pool.push_back(createFunction());
    }
    int Count() const { return int(pool.size()); }
    void Push(const T& item) {
        if (!item) throw std::invalid_argument("Push-ing null item. ERROR");
        if (resetFunction) resetFunction(item);
        const std::lock_guard guard(lock);
        if (std::find(pool.begin(), pool.end(), item) == pool.end()) pool.push_back(item);
    }
    T Pop() {
        const std::lock_guard guard(lock);
        if (pool.empty()) return T();
        T item = std::move(pool.back());
        pool.pop_back();
        return item;
    }

private:
    std::function<T()> createFunction;
    std::function<void(const T&)> resetFunction;
    std::vector<T> pool;
    std::mutex lock;
};

}  // namespace Gemvale::Core::Finder
