/*
 * Tests that pools hand out again what came back, cleaned, and make new items only when they are
 * empty. Plain pools are checked for order, kept memory and use from several threads. The scene
 * object pool is checked for the calls that its components get as they go out and return.
 */
#include "core/values/GenericPool.h"

#include <gtest/gtest.h>

#include <thread>

#include "core/values/SceneObjectPool.h"
#include "engine/base/Testing.h"
#include "engine/types/Describe.h"

namespace vantor {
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
  // Returned last, so it goes out first. The absent one after it must not take a place in the
  // pool.
  pool.ReturnOne(b);
  pool.ReturnOne(nullptr);
  EXPECT_EQ(pool.GetOne(), b);
  EXPECT_EQ(pool.GetOne(), a);
  // The pool is empty again by now, so this has to be a new record.
  EXPECT_NE(pool.GetOne(), a);
  // The clearing method runs once for each return, not when an item is handed out.
  EXPECT_EQ(a->uses, 1);
}

TEST(ListPoolTest, KeepsTheMemoryAndNotTheItems) {
  ListPool<int> lists(64);
  auto list = lists.GetCopyOf({1, 2});
  EXPECT_EQ(list, (std::vector{1, 2}));
  // The address shows whether the list still has its first memory: clearing keeps the capacity of
  // 64, so the later push_back needs no new block.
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
        // A list that isn't empty here was not cleared, or is in use by another thread.
        mistakes += !list.empty();
        list.push_back(id);
        // Gives other threads a chance to write to the same list before it is checked again.
        std::this_thread::yield();
        mistakes += list.size() != 1 || list[0] != id;
        pool.ReturnOne(std::move(list));
      }
    });
  }
  for (auto& thread : threads) thread.join();
  EXPECT_EQ(mistakes, 0);
}

struct Spark : APoolableComponent {
  static void Describe(engine::TypeBuilder& type) { type.Class<Spark>().Base<engine::Component>(); }
  void OnCreated() override { notes += "created "; }
  void OnSpawned() override { notes += "spawned "; }
  void OnReturned() override { notes += "returned "; }
  std::string notes;
};
struct Smoke : Spark {
  static void Describe(engine::TypeBuilder& type) { type.Class<Smoke>().Base<Spark>(); }
};

TEST(SceneObjectPoolTest, CopiesItsTemplateWhenItIsEmpty) {
  engine::TestApp test;
  const auto original = engine::SceneObject::CreateAsleep("Spark"), container = engine::SceneObject::Create("Sparks");
  const auto pool = engine::New<SceneObjectPool<Spark>>(original->Add<Spark>(), container->Transform(), 0);
  const engine::Ref<Spark> spark = pool->Get();
  EXPECT_EQ(spark->Transform().Parent(), &container->Transform());
  spark->ReturnMe();
  EXPECT_EQ(pool->Get(), spark);
  // Created is told once for the object, while spawned comes with each Get.
  EXPECT_EQ(spark->notes, "created spawned returned spawned ");
  const auto smokes = engine::New<SceneObjectPool<Smoke>>(original->Add<Smoke>(), container->Transform(), 0);
  // A Spark is no Smoke, so this pool must refuse it with an error in the log.
  smokes->Return(spark.Get());
  EXPECT_TRUE(test.Logged("Trying to return object with wrong type!", engine::LogKind::Error));
}

}  // namespace
}  // namespace vantor
