#pragma once

#include <deque>
#include <string>

#include "engine/base/Shared.h"

namespace vantor {

// Entries that wait in a tree of queues: behind each node wait those that came while its entry had its turn, and they
// go before the ones that wait behind the node's parent. The root has no entry. A node that was taken out of its queue
// still knows its parent, where the turn goes back to.
template <class T>
class QueueTree : public engine::Shared {
 public:
  using Node = engine::Ptr<QueueTree>;
  explicit QueueTree(engine::Ptr<T> item = {}, Node parent = {}) : Item(std::move(item)), Parent(std::move(parent)) {}

  const engine::Ptr<T> Item;
  std::deque<Node> Children;
  Node Parent;

  void Enqueue(engine::Ptr<T> child) { Children.push_back(engine::New<QueueTree>(std::move(child), Node(this))); }
  // The first child; there has to be one.
  Node Dequeue() {
    Node first = Peek();
    Children.pop_front();
    return first;
  }
  const Node& Peek() const {
    if (Children.empty()) throw engine::InvalidOperationError("The queue is empty.");
    return Children.front();
  }
  void Clear() {
    for (const Node& child : std::exchange(Children, {})) {
      child->Clear();
      child->Parent = {};
    }
  }

  // Entries in the subtree.
  int Count() const {
    int count = Item ? 1 : 0;
    for (const Node& child : Children) count += child->Count();
    return count;
  }
  // Entries that can be reached from here: in the subtree, and then in those of each parent. None from the root.
  int GetTotalCount(const QueueTree* childToExclude = nullptr) const {
    return Parent ? GetSelfAndChildrenCount(childToExclude) + Parent->GetTotalCount(this) : 0;
  }
  // Nodes of the subtree, this one included.
  int GetSelfAndChildrenCount(const QueueTree* childToExclude = nullptr) const {
    int count = 1;
    for (const Node& child : Children) {
      if (child != childToExclude) count += child->GetSelfAndChildrenCount();
    }
    return count;
  }

  // Whether an entry passes a test: in the subtree, then in those of each parent, the nearest first.
  template <class Predicate>
  bool IsInQueue(const Predicate& predicate) const {
    const QueueTree* searched = nullptr;
    for (const QueueTree* node = this; node != nullptr; searched = node, node = node->Parent.Get()) {
      if (node->IsInSelfOrChildren(predicate, searched)) return true;
    }
    return false;
  }
  template <class Predicate>
  bool IsInSelfOrChildren(const Predicate& predicate, const QueueTree* childToExclude = nullptr) const {
    if (Item && predicate(*Item)) return true;
    for (const Node& child : Children) {
      if (child != childToExclude && child->IsInSelfOrChildren(predicate)) return true;
    }
    return false;
  }

  // A line for each node, further in than its parent's.
  std::string GetStateDescription(int nbTabs) const {
    std::string text = "\n" + std::string(static_cast<size_t>(nbTabs), '\t') + (Item ? Item->ToString() : "Root");
    for (const Node& child : Children) text += child->GetStateDescription(nbTabs + 1);
    return text;
  }
};

}  // namespace vantor
