/*
 * Checks who is called, and in which order, when listeners are added and removed by object and
 * method or by Subscription, also during a raise and from other threads. Listeners write to one
 * string or counter that the test then compares.
 */
#include "engine/base/Event.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/Testing.h"

namespace engine {
namespace {

class Ear : public Shared {
 public:
  Ear(std::string name, std::string* heard) : _name(std::move(name)), _heard(heard) {}
  void Hear(int) { *_heard += _name; }

 private:
  std::string _name;
  std::string* _heard;
};

TEST(EventTest, ListenersGoByObjectAndMethodOrByToken) {
  TestApp test;
  std::string heard;
  const auto a = New<Ear>("a", &heard);
  auto b = New<Ear>("b", &heard);
  Event<void(int)> event;
  event.Add(a.Get(), &Ear::Hear);
  event.Add(b.Get(), &Ear::Hear);
  Subscription again = event.Subscribe(a.Get(), &Ear::Hear);
  const Subscription function = event.Subscribe([&](int value) { heard += std::to_string(value); });
  event.Raise(1);
  // The second a comes from the Subscription, and the 1 is the value that the lambda writes.
  EXPECT_EQ(heard, "aba1");
  again.Dispose();  // only the one that it stands for
  b = nullptr;
  // The first a and the lambda are left: the event didn't keep b alive, and expired listeners
  // aren't counted.
  EXPECT_EQ(event.Count(), 2u);
  event.Raise(2);
  EXPECT_EQ(heard, "aba1a2");
  event.Remove(a.Get(), &Ear::Hear);
  // Finds no equal listener any more and changes nothing.
  event.Remove(a.Get(), &Ear::Hear);
  event.Raise(3);
  EXPECT_EQ(heard, "aba1a23");
}

TEST(EventTest, ARaiseCallsThoseThatWereThereWhenItBegan) {
  TestApp test;
  std::string heard;
  auto ear = New<Ear>("ear ", &heard);
  Event<void(int)> event;
  event.Add([&](int) {
    heard += "first ";
    event.Remove(ear.Get(), &Ear::Hear);
    // The raise has pinned the ear, so it is still called after this, and after the throw below.
    ear = nullptr;
    event.Add([&](int) { heard += "new "; });
    throw InvalidOperationError("A listener failed.");
  });
  event.Add(ear.Get(), &Ear::Hear);
  event.Raise(1);
  EXPECT_EQ(heard, "first ear ");
  EXPECT_TRUE(test.Logged("A listener failed.", LogKind::Exception));
}

TEST(EventTest, ASubscriptionEndsAtOnceAlsoDuringARaise) {
  TestApp test;
  std::string heard;
  const auto ear = New<Ear>("ear ", &heard);
  auto own = std::make_unique<std::string>("lambda ");
  Event<void(int)> event;
  Subscription first, second, third;
  event.Add([&](int) {
    first.Dispose();
    third.Dispose();
    // The third lambda would read through this null pointer if it were still called in this raise.
    own = nullptr;
  });
  first = event.Subscribe(ear.Get(), &Ear::Hear);
  second = event.Subscribe(ear.Get(), &Ear::Hear);  // the same listener once more, which stays
  third = event.Subscribe([&](int) { heard += *own; });
  event.Raise(1);
  EXPECT_EQ(heard, "ear ");
  event.Raise(2);
  EXPECT_EQ(heard, "ear ear ");
}

TEST(EventTest, ListenersComeAndGoOnAllThreadsDuringARaise) {
  TestApp test;
  std::atomic<int> heard{0};
  Event<void()> event;
  event.Add([&] { ++heard; });
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i) {
    threads.emplace_back([&] {
      for (int round = 0; round < 2000; ++round) {
        // Ends with each pass of the loop, perhaps while the main thread is calling it; the list
        // held by the raise keeps the function and its text alive.
        const Subscription listening = event.Subscribe([text = std::string(40, 'x')] { EXPECT_EQ(text.back(), 'x'); });
      }
    });
  }
  for (int round = 0; round < 2000; ++round) event.Raise();
  for (std::thread& thread : threads) thread.join();
  EXPECT_EQ(heard, 2000);
  EXPECT_EQ(event.Count(), 1u);
}

}  // namespace
}  // namespace engine
