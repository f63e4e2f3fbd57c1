/*
 * Downloads a JSON object and keeps the last readable one in DataCacheLocal, sending its ETag so
 * that an unchanged file needn't be sent again. GetData takes the stored copy, then lets a
 * Download race against the time-out. Download writes to the store itself, so it is of use even
 * when GetData has already answered with the copy. Both report through the shared issues list.
 */
#include "configuration/remote/CachedRemoteFile.h"

#include "backend/online/OnlineCheckerService.h"
#include "core/log/ZelLog.h"
#include "engine/base/Waits.h"
#include "engine/network/HttpRequest.h"
#include "engine/types/Describe.h"
#include "engine/types/Json.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

using engine::HttpRequest;
using engine::HttpResult;
using engine::Task;

namespace {

constexpr double kLongestDownload = 30;  // seconds, for an answer that only the next start will use
constexpr int kNotModified = 304, kForbidden = 403;

// Valid JSON such as [1] is refused as well, with the same kind of error as malformed text, so
// callers need just one catch.
std::shared_ptr<const engine::JsonDocument> ParseObject(const std::string& text) {
  auto document = std::make_shared<const engine::JsonDocument>(text);
  if (!document->Root().IsObject()) throw engine::FormatError("The JSON text holds no object.");
  return document;
}

}  // namespace

// Source and Document are left out here, so a copy read back in a new run has no Document until
// Cached() parses it.
void CachedRemoteFile::Describe(engine::TypeBuilder& type) {
  type.Class<CachedRemoteFile>("Zelkor.RemoteSettings.CachedRemoteFile")
      .Field("data", &CachedRemoteFile::data)
      .Field("etag", &CachedRemoteFile::etag)
      .Field("downloadedAt", &CachedRemoteFile::downloadedAt);
}

CachedRemoteFileGetter::CachedRemoteFileGetter(std::string url, std::string fallbackUrl, std::string cacheKey,
                                               int timeoutSeconds, engine::Ref<DataCacheLocal> dataCacheLocal,
                                               engine::Ref<OnlineCheckerService> onlineChecker)
    : _url(std::move(url)),
      _fallbackUrl(std::move(fallbackUrl)),
      _cacheKey(std::move(cacheKey)),
      _timeoutSeconds(timeoutSeconds),
      _dataCacheLocal(std::move(dataCacheLocal)),
      _onlineChecker(std::move(onlineChecker)) {}

CachedRemoteFileGetter::~CachedRemoteFileGetter() = default;

CachedRemoteFileGetter::File CachedRemoteFileGetter::Cached() const {
  const File file = _dataCacheLocal->GetObject<CachedRemoteFile>(_cacheKey);
  try {
    if (file && !file->Document) file->Document = ParseObject(file->data);
    return file;
  } catch (const engine::FormatError& error) {
    ZelLog::Error("The stored copy under " + _cacheKey + " can't be read: " + error.Message());
    // Without a copy no ETag is sent either, so the server can't answer a damaged copy with "not
    // modified".
    return nullptr;
  }
}

Task<CachedRemoteFileGetter::File> CachedRemoteFileGetter::GetData(std::string fileId, Issues issues) {
  const File cached = Cached();
  if (!co_await _onlineChecker->IsOnline()) {
    // The lambda copies its values, the shared issues among them, as it runs long after this call
    // has ended. The delegate is a member so that CancelOnlineRemoteGetterHandler can name it
    // again.
    _downloadWhenOnline = {this, [=, this] { Download(_url, fileId, issues, cached).Forget(); }};
    _onlineChecker->DoWhenOnline(_downloadWhenOnline);
    issues->push_back(cached ? "NO_CONNECTION" : "NO_CONNECTION_AND_NO_CACHE");
    co_return cached;
  }
  const Task<File> download = Download(_url, fileId, issues, cached);
  const engine::CancellationTokenSource timer;
  // Losing the race doesn't stop the download. With a time-out of 2 seconds and an answer after
  // 2.3, the caller gets the copy and the store gets the answer 0.3 seconds later.
  co_await engine::WhenAny(download, engine::Delay(_timeoutSeconds, timer.Token()));
  timer.Cancel();
  // Result() is asked only once the task is complete; a failed download gives none, and the copy
  // is returned then.
  co_return download.IsCompleted() && download.Result() ? download.Result() : cached;
}

void CachedRemoteFileGetter::CancelOnlineRemoteGetterHandler() {
  _onlineChecker->CancelDoWhenOnline(_downloadWhenOnline);
}

// None for whatever isn't a document that can be read; the stored copy stays then.
Task<CachedRemoteFileGetter::File> CachedRemoteFileGetter::Download(std::string url, std::string fileId, Issues issues,
                                                                    File cached) {
  try {
    const auto request = engine::New<HttpRequest>(engine::HttpMethod::GET, url);
    request->SetTimeout(kLongestDownload);
    request->SetHeader("Accept", "application/json");
    if (cached && !cached->etag.empty()) request->SetHeader("If-None-Match", cached->etag);
    co_await request->Send();
    // The comparison with _url lets only the first address fall back; a 403 from the fallback goes
    // on to the error below.
    if (request->ResponseCode() == kForbidden && url == _url && !_fallbackUrl.empty()) {
      issues->push_back("FALLBACK_TO_DEV_URL");
      co_return co_await Download(_fallbackUrl, fileId, issues, cached);
    }
    if (request->Result() != HttpResult::Success) throw engine::Error(request->ErrorText());

    const auto file = std::make_shared<CachedRemoteFile>();
    const bool isSame = request->ResponseCode() == kNotModified;
    // A 304 carries no text, so data, ETag and Document come from the copy. They go into a new
    // object, which leaves the one that others may hold unchanged.
    if (!isSame) {
      file->data = request->Body();
      // Empty text skips the parser, so it is reported as _IS_EMPTY and not as a failed download.
      if (!file->data.empty()) file->Document = ParseObject(file->data);
      const auto etag = request->ResponseHeaders().find("ETag");
      if (etag != request->ResponseHeaders().end()) file->etag = etag->second;
    } else if (cached) {
      *file = *cached;
    }
    file->downloadedAt = DataCacheLocal::GetTimeStamp();
    file->Source = isSame ? REMOTE_FILE_SOURCE::DATA_CACHE_UNCHANGED : REMOTE_FILE_SOURCE::INTERNET;
    issues->push_back(fileId + (isSame ? "_NOT_MODIFIED" : "_MODIFIED"));
    // Returns before SetObject, so an empty answer, or a 304 without a copy, doesn't replace what
    // is stored.
    if (file->data.empty()) {
      issues->push_back(fileId + "_IS_EMPTY");
      co_return nullptr;
    }
    _dataCacheLocal->SetObject(_cacheKey, file);
    co_return file;
  } catch (const engine::Error& error) {
    issues->push_back("FAILED_DOWNLOADING_" + fileId + "_" + error.Message());
    co_return nullptr;
  }
}

}  // namespace vantor
