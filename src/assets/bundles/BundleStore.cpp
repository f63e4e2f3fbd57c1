/*
 * Keeps the bundles of a web server in one folder each, named by the hash of the archive. That
 * such a folder exists is the sign that its bundle is complete; sizes, downloads and mounting all
 * go by it. The constructor restores the last catalogue, deletes what doesn't belong to it and
 * mounts the rest. UpdateCatalogue may then replace the catalogue, and Download fetches, checks,
 * unpacks and mounts what a label lacks.
 */
#include "assets/bundles/BundleStore.h"

#include <fmt/format.h>
#include <openssl/sha.h>

#include <algorithm>
#include <charconv>

#include "core/log/ZelLog.h"
#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/base/Uuid.h"
#include "engine/base/Waits.h"
#include "engine/base/Workers.h"
#include "engine/content/Content.h"
#include "engine/network/HttpRequest.h"
#include "engine/system/Application.h"
#include "engine/system/Files.h"
#include "engine/types/Describe.h"

namespace vantor {

using engine::FormatError;
using engine::HttpRequest;
using engine::Ptr;
using engine::Task;
using std::filesystem::path;

namespace {

constexpr const char* kEmitter = "AddressableAssetsCDNService";
constexpr const char* kCatalogue = "catalogue.json";
// Put behind the name of a bundle's folder, this names an empty file beside it that marks the
// bundle for deletion at the next start.
constexpr const char* kCleared = ".cleared";

std::string HashOf(std::string_view bytes) {
  unsigned char hash[SHA256_DIGEST_LENGTH];
  SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), hash);
  return fmt::format("{:02x}", fmt::join(hash, ""));
}

// Whether a name from elsewhere stays below the folder that it is put behind.
bool IsBelow(const path& name) {
  // Compares whole parts of the path: "a/../b" is refused although it stays inside, while "a..b"
  // passes.
  return name.is_relative() && std::ranges::find(name, path("..")) == name.end() && !name.empty();
}

// Walks through a ustar archive: a header of 512 bytes, then the content, filled up to whole
// blocks. A header that begins with a zero byte ends it.
void Unpack(std::string_view archive, const path& folder) {
  constexpr size_t kBlock = 512;
  while (archive.size() >= kBlock && archive[0] != '\0') {
    const auto text = [&](size_t place, size_t length) {
      const std::string_view field = archive.substr(place, length);
      return field.substr(0, field.find('\0'));
    };
    const std::string_view sizeText = text(124, 12);
    size_t size = 0;
    // The size is octal text: "00000001750" is 1000.
    std::from_chars(sizeText.data(), sizeText.data() + sizeText.size(), size, 8);
    const path name = path(text(345, 155)) / text(0, 100);
    const char kind = archive[156];
    // The loop has made sure of a whole header, so the subtraction can't wrap around. Only plain
    // files ('0') and folders ('5') are let through, which shuts out links.
    if (!IsBelow(name) || size > archive.size() - kBlock || (kind != '0' && kind != '5')) {
      throw FormatError("The bundle has an entry that can't be unpacked: " + name.string());
    }
    // Folder entries write nothing, so an empty folder leaves no trace.
    if (kind == '0') engine::WriteFile(folder / name, archive.substr(kBlock, size));
    // 1000 bytes of content take two blocks, so the next header is 512 + 1024 = 1536 bytes on. The
    // minimum covers an archive that ends without the filling.
    archive.remove_prefix(std::min(archive.size(), kBlock + (size + kBlock - 1) / kBlock * kBlock));
  }
}

BundleCatalogue ReadCatalogue(const std::string& text) {
  auto catalogue = engine::FromJson<BundleCatalogue>(text);
  for (const Bundle& bundle : catalogue.bundles) {
    // The hash becomes a folder name, and 64 hex digits can't lead anywhere else. One bad entry
    // rejects the whole catalogue.
    if (bundle.hash.size() != 2 * SHA256_DIGEST_LENGTH ||
        bundle.hash.find_first_not_of("0123456789abcdef") != std::string::npos || bundle.size <= 0) {
      throw FormatError("The catalogue's entry can't be used: " + bundle.name);
    }
  }
  return catalogue;
}

// Ends when the answer is there. One that stands still fails.
Task<> Receive(Ptr<HttpRequest> request, std::function<void(int64_t)> onProgress, engine::CancellationToken token) {
  const engine::Subscription registration = token.Register([request] { request->Release(); });
  const Task<> sending = request->Send();
  const engine::Clock& clock = engine::App::Current().Clock();
  uint64_t bytes = 0;
  // The patience counts from the last new bytes, not from the beginning: if they came at 3 s, the
  // request fails once 13 s have passed. A slow download may take as long as it likes while it
  // moves.
  for (double last = clock.RealTime(); !sending.IsCompleted(); co_await engine::NextFrame()) {
    if (std::exchange(bytes, request->DownloadedBytes()) != bytes) {
      last = clock.RealTime();
      onProgress(static_cast<int64_t>(bytes));
    } else if (clock.RealTime() - last > BundleStore::kPatience) {
      request->Release();
      throw engine::TimeoutError("The server stopped sending " + request->Address());
    }
  }
  // Comes before the look at the result, so that a cancelled request, which was released, isn't
  // reported as a network error.
  token.ThrowIfCancellationRequested();
  if (request->Result() != engine::HttpResult::Success) throw engine::Error(request->ErrorText());
}

Task<std::string> ReceiveText(std::string url) {
  const auto request = engine::New<HttpRequest>(engine::HttpMethod::GET, std::move(url));
  co_await Receive(request, [](int64_t) {}, {});
  co_return request->Body();
}

}  // namespace

void Bundle::Describe(engine::TypeBuilder& type) {
  type.Class<Bundle>()
      .Field("name", &Bundle::name)
      .Field("size", &Bundle::size)
      .Field("hash", &Bundle::hash)
      .Field("labels", &Bundle::labels)
      .Field("addresses", &Bundle::addresses);
}

void BundleCatalogue::Describe(engine::TypeBuilder& type) {
  type.Class<BundleCatalogue>().Field("bundles", &BundleCatalogue::bundles);
}

path BundleStore::Folder() { return engine::Application::Current().DataFolder() / "Bundles"; }

BundleStore::BundleStore(std::string catalogueUrl) : _url(std::move(catalogueUrl)) {
  engine::MakePrivateFolder(Folder());
  try {
    if (const auto text = engine::ReadText(Folder() / kCatalogue)) {
      _catalogue = ReadCatalogue(*text);
      // Set only after the text could be read; with a damaged file UpdateCatalogue doesn't take
      // the catalogue for current.
      _hash = HashOf(*text);
    }
  } catch (const FormatError&) {
    ZelLog::Exception(kEmitter, std::current_exception());  // the next one takes its place
  }

  std::vector<path> kept = {Folder() / kCatalogue};
  for (const Bundle& bundle : _catalogue.bundles) {
    // The marker file isn't kept either, so it goes together with its folder and the bundle can be
    // downloaded afresh.
    if (!std::filesystem::exists(FolderOf(bundle).string() + kCleared)) kept.push_back(FolderOf(bundle));
  }
  // Collected first, because it is unspecified what a directory_iterator sees of changes made
  // during its walk.
  std::vector<path> old;
  for (const auto& entry : std::filesystem::directory_iterator(Folder())) {
    if (std::ranges::find(kept, entry.path()) == kept.end()) old.push_back(entry.path());
  }
  for (const path& entry : old) std::filesystem::remove_all(entry);
  for (const Bundle& bundle : _catalogue.bundles) Mount(bundle);
}

void BundleStore::Mount(const Bundle& bundle) {
  // Download comes here for bundles that are mounted already, so the hashes guard against mounting
  // twice.
  if (!std::filesystem::exists(FolderOf(bundle)) || std::ranges::find(_mounted, bundle.hash) != _mounted.end()) return;
  _mounted.push_back(bundle.hash);
  engine::Content::Current().Mount(FolderOf(bundle));
}

Task<> BundleStore::UpdateCatalogue() {
  const std::string hash = (co_await ReceiveText(_url + ".sha256")).substr(0, 2 * SHA256_DIGEST_LENGTH);
  // The small file is enough to see that nothing changed.
  if (hash == _hash) co_return;
  const std::string text = co_await ReceiveText(_url);
  if (HashOf(text) != hash) throw FormatError("The catalogue isn't the one of its hash.");
  // A catalogue that can't be used throws before the assignment, and the old one stays.
  _catalogue = ReadCatalogue(text);
  _hash = hash;
  engine::WriteFile(Folder() / kCatalogue, text);
}

int64_t BundleStore::DownloadSize(const std::string& label) const {
  int64_t size = 0;
  bool isKnown = false;
  for (const Bundle& bundle : _catalogue.bundles) {
    if (std::ranges::find(bundle.labels, label) == bundle.labels.end()) continue;
    isKnown = true;
    // With 300 bytes stored and 200 missing the answer is 200; 0 means that the label is complete.
    if (!std::filesystem::exists(FolderOf(bundle))) size += bundle.size;
  }
  if (!isKnown) throw engine::KeyNotFoundError("No bundle has the label " + label);
  return size;
}

Task<> BundleStore::Download(std::string label, std::function<void(int64_t)> onProgress,
                             engine::CancellationToken token) {
  int64_t done = 0;
  // Works on a copy, since UpdateCatalogue may replace the list while this waits.
  for (const Bundle& bundle : std::vector(_catalogue.bundles)) {
    if (std::ranges::find(bundle.labels, label) == bundle.labels.end()) continue;
    if (!std::filesystem::exists(FolderOf(bundle))) {
      // The bundle's name takes the place of all after the last slash of the catalogue's address.
      const auto request =
          engine::New<HttpRequest>(engine::HttpMethod::GET, _url.substr(0, _url.rfind('/') + 1) + bundle.name);
      // Counts across the bundles of the label: after one of 300 bytes, 50 of the next are
      // reported as 350. The minimum keeps a longer answer from exceeding the size in the
      // catalogue.
      co_await Receive(request, [&](int64_t bytes) { onProgress(done + std::min(bytes, bundle.size)); }, token);
      // Under a name of its own until it is whole.
      const path target = FolderOf(bundle), folder = target.string() + "." + engine::NewUuid();
      // Hashing and unpacking happen on a worker, with copies of all they need; an exception there
      // ends the download before the rename.
      co_await engine::RunOnWorker([request, bundle, folder] {
        const std::string& bytes = request->Body();
        if (static_cast<int64_t>(bytes.size()) != bundle.size || HashOf(bytes) != bundle.hash) {
          throw FormatError("The bundle isn't the one of the catalogue: " + bundle.name);
        }
        Unpack(bytes, folder);
      });
      // Another label may have brought it meanwhile.
      if (!std::filesystem::exists(target)) std::filesystem::rename(folder, target);
      done += bundle.size;
    }
    Mount(bundle);
  }
}

void BundleStore::Clear(const std::string& address) {
  for (const Bundle& bundle : _catalogue.bundles) {
    if (std::ranges::find(bundle.addresses, address) == bundle.addresses.end()) continue;
    // Only leaves the mark. The folder stays mounted and counts as downloaded for the rest of this
    // run, and later the bundle's other addresses go with it.
    engine::WriteFile(FolderOf(bundle).string() + kCleared, "");
  }
}

}  // namespace vantor
