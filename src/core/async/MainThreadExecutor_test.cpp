/*
 * Puts a MainThreadExecutor into a simulated app and plays frames and focus changes. Actions
 * append words to one string, which shows what ran and in which order. The tests cover adding from
 * another thread, from within an action and around a reset, and the tasks and routines that are
 * built on the same queues.
 */
#include "core/async/MainThreadExecutor.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"
#include "engine/base/Waits.h"
#include "engine/scene/SceneObject.h"

namespace vantor {
namespace {

using engine::Task;

class MainThreadExecutorTest : public testing::Test {
 protected:
  std::function<void()> Note(std::string word) {
    return [this, word] { notes += word + " "; };
  }

  // Declared before the executor, so that the app exists when the scene object is created.
  engine::TestApp test;
  MainThreadExecutor& executor = engine::SceneObject::Create("Executor")->Add<MainThreadExecutor>();
  std::string notes;
};

TEST_F(MainThreadExecutorTest, ActionsRunOnceInTheNextHookOfTheirKind) {
  std::thread([&] {
    executor.ExecuteInLateUpdate(Note("late"));
    executor.ExecuteInUpdate(Note("update"));
    // The thread is joined before the first frame, so the order of the queues is settled. The
    // notes follow the order of the hooks in a frame and not the order of adding.
    executor.ExecuteInFixedUpdate(Note("fixed"));
  }).join();
  executor.ExecuteInUpdate([&] {
    notes += "outer ";
    // The drain under way has already taken its actions, so this one waits for the next frame.
    executor.ExecuteInUpdate(Note("inner"));
  });
  test.Frames();
  EXPECT_EQ(notes, "fixed update outer late ");
  test.Frames(3);
  EXPECT_EQ(notes, "fixed update outer late inner ");
  EXPECT_THROW(executor.ExecuteInUpdate(nullptr), engine::ArgumentNullError);
}

TEST_F(MainThreadExecutorTest, AFailureDoesNotTakeTheOthersWithIt) {
  executor.ExecuteInUpdate([] { throw engine::InvalidOperationError("broken"); });
  executor.ExecuteInUpdate(Note("next"));
  test.Frames();
  EXPECT_EQ(notes, "next ");
  EXPECT_TRUE(test.Logged("broken", engine::LogKind::Exception));
}

TEST_F(MainThreadExecutorTest, FocusActionsRunOnceOrEachTime) {
  const auto note = [&](std::string word) {
    return [this, word](bool focus) { notes += word + (focus ? "+ " : "- "); };
  };
  executor.ExecuteOnEachApplicationFocus(note("a"));
  executor.ExecuteOnEachApplicationFocus(note("b"));
  executor.ExecuteOnApplicationFocus(note("once"));
  test.Frames();
  test.app.SetFocus(false);
  test.app.SetFocus(true);
  // The single action was added last but runs first, because a drain puts the persistent ones at
  // the end. It is gone by the second change.
  EXPECT_EQ(notes, "once- a- b- a+ b+ ");
  executor.ResetService();
  test.app.SetFocus(false);
  EXPECT_EQ(notes, "once- a- b- a+ b+ ");
}

TEST_F(MainThreadExecutorTest, TasksEndInALaterFrameAsTheyEnded) {
  const auto work = [](double seconds, bool fails) -> Task<int> {
    co_await engine::Delay(seconds);
    if (fails) throw engine::InvalidOperationError("broken");
    co_return 7;
  };
  const auto ended = executor.RunTask(Task<>::From());
  // Even a task that has already ended is passed on only by the next drain.
  EXPECT_FALSE(ended.IsCompleted());
  test.Frames();
  EXPECT_TRUE(ended.IsCompletedSuccessfully());
  EXPECT_EQ(test.Await(executor.RunTask(work(0.1, false))), 7);
  EXPECT_THROW(test.Await(executor.RunTask(work(0.1, true))), engine::InvalidOperationError);
  engine::CancellationTokenSource source;
  const auto cancelled = executor.RunTask(engine::Delay(1, source.Token()));
  source.Cancel();
  EXPECT_THROW(test.Await(cancelled), engine::CancelledError);

  const auto dropped = executor.RunTask(work(0.1, false));
  executor.ExecuteInUpdate(Note("dropped"));
  // Reset frees the queued action, and with it the last shared pointer, whose deleter cancels the
  // task handed out.
  executor.ResetService();
  test.Frames();
  EXPECT_TRUE(dropped.IsCancelled());
  EXPECT_EQ(notes, "");
}

TEST_F(MainThreadExecutorTest, AResetAmongTheActionsDropsThoseAfterIt) {
  executor.ExecuteInUpdate([&] {
    // Raises the reset count that the drain compares before each action, so "old" is skipped
    // although it was already taken. "new" is added after the reset and runs in the second frame.
    executor.ResetService();
    executor.ExecuteInUpdate(Note("new"));
  });
  executor.ExecuteInUpdate(Note("old"));
  test.Frames(2);
  EXPECT_EQ(notes, "new ");
}

TEST_F(MainThreadExecutorTest, RunsRoutinesUntilTheyAreStopped) {
  // Static, so the coroutine lambda needs no capture that could go before it does.
  static int frames;
  frames = 0;
  std::thread([&] {
    executor.ExecuteCoroutine([]() -> Task<> {
      for (;; ++frames) co_await engine::NextFrame();
    });
  }).join();
  test.Frames(5);
  // Leaves room for the frames that pass before the routine starts to count.
  EXPECT_GE(frames, 3);
  const int before = frames;
  executor.StopAllCoroutines();
  test.Frames(5);
  EXPECT_EQ(frames, before);
}

}  // namespace
}  // namespace vantor
