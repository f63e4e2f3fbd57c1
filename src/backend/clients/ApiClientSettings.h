#pragma once

#include "engine/content/DataAsset.h"

namespace vantor {

class ApiClientSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);
  // None, after a word to the log, when the asset is missing.
  static engine::Ptr<ApiClientSettings> Instance();

  // Of bcrypt's version 2a: "$2a$10$" and 22 characters. The servers have the same.
  std::string signingSalt;
};

}  // namespace vantor
