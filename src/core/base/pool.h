// Pools of plain objects, for classes of which battles create hundreds.
//
//   static Pool<BuffStun> pool;
//   std::shared_ptr<BuffStun> buff = pool.NEW();   // its fields still have the values of the last use
//   pool.DELETE(std::move(buff));
//
// An object that is still referenced elsewhere isn't handed out again. So it never has two owners, even if it is
// returned twice.
#pragma once

#include <memory>
#include <vector>

class IPool {
 public:
  virtual void Dispose() = 0;
  virtual int GetNewCount() const = 0;
  virtual int GetUsedCount() const = 0;

 protected:
  ~IPool() = default;
};

// The pools that no scene load has emptied yet. Each scene load empties these, and removes them from the list.
class PoolManager {
 public:
  static PoolManager& Instance();
  void Push(IPool& pool) { list.push_back(&pool); }
  void Remove(IPool& pool) { std::erase(list, &pool); }
  void Dispose();

 private:
  std::vector<IPool*> list;
};

template <class T>
class Pool final : public IPool {
 public:
  Pool() { PoolManager::Instance().Push(*this); }
  ~Pool() { PoolManager::Instance().Remove(*this); }
  Pool(const Pool&) = delete;
  Pool& operator=(const Pool&) = delete;

  // Returns the object that was returned last, or a new one.
  std::shared_ptr<T> NEW() {
    while (!_pool.empty()) {
      std::shared_ptr<T> item = std::move(_pool.back());
      _pool.pop_back();
      if (item.use_count() > 1) continue;
      ++usedCount;
      return item;
    }
    ++newCount;
    return std::make_shared<T>();
  }
  void DELETE(std::shared_ptr<T> item) {
    if (item) _pool.push_back(std::move(item));
  }

  void Dispose() override {
    usedCount = newCount = 0;
    _pool.clear();
  }
  int GetNewCount() const override { return newCount; }
  int GetUsedCount() const override { return usedCount; }

 private:
  std::vector<std::shared_ptr<T>> _pool;  // free objects
  int usedCount = 0;                      // objects handed out that were reused
  int newCount = 0;                       // objects handed out that were newly created
};
