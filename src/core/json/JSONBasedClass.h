#pragma once

#include "core/json/JSONNode.h"
#include "engine/base/Error.h"

namespace vantor {

// A record that stands for an object node: where a node is wanted, it gives its ToJSON.
class JSONBasedClass {
 public:
  virtual ~JSONBasedClass() = default;
  virtual void Init(const JSONNode& node) = 0;
  virtual void Init(const JSONNode& node, const JSONNode& second) { Init(node); }
  virtual JSONObject ToJSON() const = 0;
  virtual std::string GetPageIndex(const JSONNode& node) const { throw engine::NotImplementedError("GetPageIndex"); }
  virtual bool IsSame(const JSONNode& node) const { return false; }
  virtual bool Update(const JSONNode& node) { return true; }

  operator JSONNode() const { return ToJSON(); }
};

class JSONObjectClass : public JSONBasedClass {
 public:
  void Init(const JSONNode& node) override { Data = node.IsObject() ? node.AsObject() : JSONObject(); }
  JSONObject ToJSON() const override { return Data; }
  std::string GetPageIndex(const JSONNode& node) const override { return node.To<std::string>(); }

  JSONObject Data;
};

}  // namespace vantor
