#pragma once

#include "engine/types/ValueTypes.h"

namespace engine {

// Names an asset without loading it: a field type for what is loaded later, by address. In data it is the asset's id or
// one of its addresses; the id stays the same when the catalogue changes.
class AssetReference {
 public:
  AssetReference() = default;
  explicit AssetReference(std::string id) {
    if (!id.empty()) _id = std::make_shared<const std::string>(std::move(id));
  }

  // What it was authored with; empty when it names nothing.
  const std::string& AssetGuid() const noexcept {
    static const std::string none;
    return _id ? *_id : none;
  }
  bool IsEmpty() const noexcept { return _id == nullptr; }
  friend bool operator==(const AssetReference& a, const AssetReference& b) noexcept {
    return a.AssetGuid() == b.AssetGuid();
  }

 private:
  std::shared_ptr<const std::string> _id;  // copies go by value into tasks, and share the text
};

// The same for one kind of asset, or for a template whose root has a component of class T.
template <class T>
class TypedAssetReference : public AssetReference {
 public:
  using AssetReference::AssetReference;
};

class AssetReferenceType : public ValueType {
 public:
  std::string Name() const override { return "reference to an asset"; }
  bool Read(void* value, const JsonValue& from, ReadContext& context) const override;
  void Write(const void* value, JsonWriter& to) const override;
  void Copy(void* to, const void* from, const CopyContext&) const override {
    *static_cast<AssetReference*>(to) = *static_cast<const AssetReference*>(from);
  }
};
template <class T>
  requires std::is_base_of_v<AssetReference, T>
struct ValueTypeFor<T> : AssetReferenceType {
  std::shared_ptr<void> New() const override { return std::make_shared<T>(); }
};

}  // namespace engine
