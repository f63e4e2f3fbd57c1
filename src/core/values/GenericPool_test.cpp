#include "core/values/GenericPool.h"

#include <gtest/gtest.h>

#include <set>
#include <thread>

namespace Zelkor::Pooling {
namespace {

struct Record : engine::Shared {
  int uses = 0;
};

TEST(GenericPoolTest, HandsOutTheLastReturned) {
  GenericPool<engine::Ptr<Record>> pool([](engine::Ptr<Record> record) {
    ++record->uses;
    return record;
  });
  const auto a = pool.GetOne(), b = pool.GetOne();
  EXPECT_NE(a, b);
  pool.ReturnOne(a);
  pool.ReturnOne(b);
  pool.ReturnOne(nullptr);
  EXPECT_EQ(pool.GetOne(), b);
  EXPECT_EQ(pool.GetOne(), a);
  EXPECT_NE(pool.GetOne(), a);
  EXPECT_EQ(a->uses, 1);
}

TEST(ListPoolTest, KeepsTheMemoryAndNotTheItems) {
  ListPool<int> lists(64);
  auto list = lists.GetCopyOf({1, 2});
  EXPECT_EQ(list, (std::vector{1, 2}));
  const int* memory = list.data();
  lists.ReturnOne(std::move(list));
  list = lists.GetOne();
  EXPECT_TRUE(list.empty());
  list.push_back(3);
  EXPECT_EQ(list.data(), memory);

  DictPool<std::string, int> maps(64);
  maps.ReturnOne(maps.GetCopyOf({{"a", 1}}));
  EXPECT_TRUE(maps.GetOne().empty());
}

TEST(GenericPoolTest, ThreadsNeverShareAnItem) {
  ListPool<int> pool(1);
  std::atomic<int> mistakes = 0;
  std::vector<std::thread> threads;
  for (int id = 0; id < 4; ++id) {
    threads.emplace_back([&, id] {
      for (int i = 0; i < 2000; ++i) {
        auto list = pool.GetOne();
        mistakes += !list.empty();
        list.push_back(id);
        std::this_thread::yield();
        mistakes += list.size() != 1 || list[0] != id;
        pool.ReturnOne(std::move(list));
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(mistakes, 0);
}

}  // namespace
}  // namespace Zelkor::Pooling
