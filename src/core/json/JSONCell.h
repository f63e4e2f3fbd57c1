#pragma once

#include <atomic>
#include <memory>

#include "core/json/JSONNode.h"

// What the handles refer to. Only the sources of this room include it.
namespace vantor {

struct JSONCell {
  explicit JSONCell(JSONNODE_TYPE tag, bool flag = false) noexcept : tag(tag), flag(flag) {}

  static JSONCell* Of(const JSONNode& node) noexcept { return node._cell; }
  template <class Cell>
  static Cell* As(const JSONNode& node) noexcept {
    return node._cell != nullptr && node._cell->tag == Cell::kTag ? static_cast<Cell*>(node._cell) : nullptr;
  }
  // Gives up the share of a handle; true when it was the last one.
  static bool Forgo(JSONCell* cell) noexcept {
    return cell->owners.load(std::memory_order_acquire) == 1 ||
           cell->owners.fetch_sub(1, std::memory_order_acq_rel) == 1;
  }
  static JSONCell* Detach(JSONNode& node) noexcept { return std::exchange(node._cell, nullptr); }
  static void Free(JSONCell* cell) noexcept;

  std::atomic<uint32_t> owners{1};
  const JSONNODE_TYPE tag;
  bool flag;  // the truth value; of arrays and objects Inline; of a placeholder whether it has a key
};

struct NumberCell : JSONCell {
  static constexpr auto kTag = JSONNODE_TYPE::Number;
  explicit NumberCell(double value) noexcept : JSONCell(kTag), value(value) {}
  double value;
};

struct TextCell : JSONCell {
  static constexpr auto kTag = JSONNODE_TYPE::String;
  explicit TextCell(std::string value) noexcept : JSONCell(kTag), value(std::move(value)) {}
  std::string value;
};

// A cell that holds others.
struct HolderCell : JSONCell {
  using JSONCell::JSONCell;
  HolderCell* next = nullptr;  // in the list of those that are being freed
};

struct ArrayCell : HolderCell {
  static constexpr auto kTag = JSONNODE_TYPE::Array;
  ArrayCell() noexcept : HolderCell(kTag) {}
  std::vector<JSONNode> items;
};

struct ObjectCell : HolderCell {
  static constexpr auto kTag = JSONNODE_TYPE::Object;
  ObjectCell() noexcept : HolderCell(kTag) {}

  int Find(std::string_view key) const;  // the position, or -1
  void Set(std::string_view key, JSONNode value);
  JSONNode Erase(size_t index);

  std::vector<JSONMember> members;

 private:
  static size_t Hash(std::string_view key) noexcept { return std::hash<std::string_view>()(key); }
  void Enter(size_t index) const noexcept;

  // Positions + 1 by the hash of the key, with 0 for free places. Small objects do without.
  mutable std::vector<uint32_t> _places;
};

// Stands for a missing item until somebody writes it.
struct PlaceholderCell : HolderCell {
  static constexpr auto kTag = JSONNODE_TYPE::None;
  explicit PlaceholderCell(JSONNode parent) noexcept : HolderCell(kTag), parent(std::move(parent)) {}
  PlaceholderCell(JSONNode parent, std::string_view key)
      : HolderCell(kTag, true), parent(std::move(parent)), key(key) {}
  void Fill(JSONNode node);

  JSONNode parent;
  std::string key;
};

// Throws when a tree is deeper than may be.
void CheckDepth(int depth);
// A number as texts have it: whole ones up to 2^53 without an exponent.
void AppendNumber(std::string& to, double value);
// Blanks around the number don't count.
std::optional<double> ParseNumber(std::string_view text) noexcept;

}  // namespace vantor
