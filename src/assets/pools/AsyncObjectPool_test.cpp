/*
 * Checks AsyncObjectPool without a scene: the create function hands out tasks that the test
 * completes by hand, and the pool's actions write to a log whose text shows their order.
 */
#include "assets/pools/AsyncObjectPool.h"

#include <gtest/gtest.h>

#include "engine/base/Testing.h"

namespace vantor {
namespace {

using namespace engine;

struct Coin : Shared {};

class AsyncObjectPoolTest : public testing::Test {
 protected:
  using Pool = AsyncObjectPool<Ptr<Coin>>;
  Ptr<Pool> Make(int maxSize = 10) {
    const auto note = [this](std::string what) { return [this, what](const Ptr<Coin>&) { log += what; }; };
    return New<Pool>([this] { return coming.emplace_back().GetTask(); }, note("get "), note("release "),
                     note("destroy "), true, 4, maxSize);
  }
  TestApp test;
  std::vector<TaskCompletionSource<Ptr<Coin>>> coming;
  std::string log;
};

TEST_F(AsyncObjectPoolTest, WhoAsksWhileNoneIsThereGetsAnObjectOfHisOwn) {
  const auto pool = Make();
  // The pool is empty, so each call starts a creation of its own, coming[0] to coming[3], and
  // these may end in another order.
  const auto a = pool->Get(), b = pool->Get(), failing = pool->Get(), none = pool->Get();
  coming[1].SetResult(New<Coin>());
  EXPECT_FALSE(a.IsCompleted());
  coming[0].SetResult(New<Coin>());
  EXPECT_NE(a.Result(), b.Result());
  coming[2].SetError(std::make_exception_ptr(FileError("gone")));
  EXPECT_THROW(failing.Result(), FileError);
  coming[3].SetResult({});
  EXPECT_EQ(none.Result(), nullptr);
  // Three of four: an error leaves Get before the count goes up, while an empty result still
  // counts.
  EXPECT_EQ(pool->CountAll(), 3);
  EXPECT_EQ(pool->CountActive(), 3);

  pool->Release(a.Result());
  pool->Release(b.Result());
  EXPECT_EQ(pool->CountInactive(), 2);
  // Last in, first out: b was given back after a.
  EXPECT_EQ(pool->Get().Result(), b.Result());
  EXPECT_EQ(pool->Get().Result(), a.Result());
  EXPECT_EQ(coming.size(), 4u);
}

TEST_F(AsyncObjectPoolTest, KeepsOnlySoManyAndEachOnce) {
  const auto pool = Make(2);
  const auto coin = New<Coin>();
  pool->Release(coin);
  EXPECT_THROW(pool->Release(coin), InvalidOperationError);
  EXPECT_EQ(std::exchange(log, {}), "release ");
  pool->Release(New<Coin>());
  // Two already lie there, so the third goes through the release action and is then destroyed.
  pool->Release(New<Coin>());
  EXPECT_EQ(std::exchange(log, {}), "release release destroy ");
  EXPECT_EQ(pool->CountInactive(), 2);
  pool->Clear();
  EXPECT_EQ(log, "destroy destroy ");
  EXPECT_EQ(pool->CountInactive(), 0);
  EXPECT_THROW(Make(0), ArgumentError);
  EXPECT_THROW(New<Pool>(nullptr, nullptr, nullptr, nullptr, true, 1, 1), ArgumentNullError);
}

}  // namespace
}  // namespace vantor
