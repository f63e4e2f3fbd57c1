#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/Cancellation.h"
#include "engine/base/Task.h"

namespace engine {
class TypeBuilder;
}

namespace vantor {

struct Bundle {
  static void Describe(engine::TypeBuilder& type);

  std::string name;  // of its file, which lies beside the catalogue
  int64_t size = 0;
  std::string hash;  // SHA-256 of the file, in lower case
  std::vector<std::string> labels;
  std::vector<std::string> addresses;  // what is in it
};

struct BundleCatalogue {
  static void Describe(engine::TypeBuilder& type);
  std::vector<Bundle> bundles;
};

// Parts of the content that come from a web server. A bundle is an archive of a folder as content/ is one, with
// pictures as PNG, since no build draws them:
//
//   tar --format=ustar -cf winter.bundle -C winter .
//
// and the catalogue tells which there are: {"bundles": [{"name": "winter.bundle", "size": ..., "hash": "...",
// "labels": ["winter"], "addresses": ["maps/Winter"]}]}. Its own hash lies beside it:
//
//   sha256sum catalogue.json > catalogue.json.sha256
//
// What was downloaded is unpacked below the data folder and is there again at the next start.
class BundleStore : public engine::Shared {
 public:
  static constexpr double kPatience = 10;  // seconds without new bytes

  // With the catalogue and the bundles of the last start. Those that the catalogue no longer has are deleted.
  explicit BundleStore(std::string catalogueUrl);
  // Fails when the catalogue can't be had; the old one holds on.
  engine::Task<> UpdateCatalogue();

  // What is left to download. Throws KeyNotFoundError for a label that no bundle has.
  int64_t DownloadSize(const std::string& label) const;
  // Ends when all bundles of the label are on the device, and their content can be loaded. The function hears of the
  // bytes that came.
  engine::Task<> Download(std::string label, std::function<void(int64_t bytes)> onProgress,
                          engine::CancellationToken token);
  // From the next start on, the bundles with this address have to be downloaded again.
  void Clear(const std::string& address);

 private:
  static std::filesystem::path Folder();
  static std::filesystem::path FolderOf(const Bundle& bundle) { return Folder() / bundle.hash; }
  void Mount(const Bundle& bundle);

  std::string _url, _hash;  // of the catalogue
  BundleCatalogue _catalogue;
  std::vector<std::string> _mounted;  // by hash
};

}  // namespace vantor
