#pragma once

#include "engine/content/AssetReference.h"

namespace vantor {

// Names an asset to load: by its address, or by a reference.
class AssetKey {
 public:
  AssetKey(std::string address) : _text(std::move(address)) {}
  AssetKey(const char* address) : _text(address) {}
  AssetKey(const engine::AssetReference& reference) : _text(reference.AssetGuid()), _isReference(true) {}

  bool IsReference() const noexcept { return _isReference; }
  // The address, or what the reference was authored with.
  const std::string& Text() const noexcept { return _text; }
  // For messages.
  std::string ToString() const { return _isReference ? "[" + _text + "]" : _text; }

 private:
  std::string _text;
  bool _isReference = false;
};

}  // namespace vantor
