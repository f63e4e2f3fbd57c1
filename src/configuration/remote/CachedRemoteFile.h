#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/Event.h"
#include "engine/base/Task.h"
#include "engine/types/Enum.h"

namespace engine {
class JsonDocument;
class TypeBuilder;
}  // namespace engine

namespace vantor {

class DataCacheLocal;
class OnlineCheckerService;

ENGINE_ENUM(REMOTE_FILE_SOURCE, NONE, DATA_CACHE_LOCAL_FALLBACK, DATA_CACHE_UNCHANGED, DATA_CACHE_REFRESH_TIMED_OUT,
            DATA_CACHE_REFRESH_FAILED, INTERNET, SHIPPED_ASSET, FAILED);

// The text of a remote file, as it was last downloaded.
struct CachedRemoteFile {
  static void Describe(engine::TypeBuilder& type);

  std::string data;
  std::string etag;
  int64_t downloadedAt = 0;  // milliseconds since 1970, by the device's clock

  // Not stored.
  REMOTE_FILE_SOURCE Source = REMOTE_FILE_SOURCE::NONE;  // in this run
  std::shared_ptr<const engine::JsonDocument> Document;  // what the data say, an object
};

// Gets a JSON document from a web server and keeps the last good copy on the device. Nobody waits longer than the
// time-out: then the copy has to do, and an answer that comes late is there for the next start.
class CachedRemoteFileGetter : public engine::Shared {
 public:
  using File = std::shared_ptr<CachedRemoteFile>;
  // What happened, in words for analytics. Late downloads still add to it.
  using Issues = std::shared_ptr<std::vector<std::string>>;

  // The fallback address, if any, is asked when the first one is forbidden.
  CachedRemoteFileGetter(std::string url, std::string fallbackUrl, std::string cacheKey, int timeoutSeconds,
                         engine::Ref<DataCacheLocal> dataCacheLocal, engine::Ref<OnlineCheckerService> onlineChecker);
  ~CachedRemoteFileGetter() override;

  // None when there is neither an answer nor a copy. Offline the file is downloaded as soon as that is over.
  engine::Task<File> GetData(std::string fileId, Issues issues);
  // No download when the device comes online.
  void CancelOnlineRemoteGetterHandler();

 private:
  File Cached() const;
  engine::Task<File> Download(std::string url, std::string fileId, Issues issues, File cached);

  std::string _url, _fallbackUrl, _cacheKey;
  int _timeoutSeconds;
  engine::Ref<DataCacheLocal> _dataCacheLocal;
  engine::Ref<OnlineCheckerService> _onlineChecker;
  engine::Delegate<void()> _downloadWhenOnline;
};

}  // namespace vantor
