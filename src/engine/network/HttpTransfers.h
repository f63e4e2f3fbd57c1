#pragma once

#include <curl/curl.h>

#include <condition_variable>
#include <functional>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/network/HttpRequest.h"

namespace engine {

// A request on its way. All but what other threads may touch belongs to the transfer thread until `done` ends.
struct HttpTransfer {
  HttpMethod method;
  std::string address;
  std::string body;
  HttpHeaders headers;

  HttpAnswer answer;

  TaskCompletionSource<> done;
  std::atomic<bool> isAborted{false};
  std::atomic<uint64_t> downloaded{0};
  std::atomic<int> port{0};  // its own end of the connection, once there is one
};

// The one thread that serves all requests.
class HttpTransfers {
 public:
  HttpTransfers();
  ~HttpTransfers();
  void Start(std::shared_ptr<HttpTransfer> transfer);
  void Abort(HttpTransfer& transfer);
  // Lasts until a request has ended since the last call, or nothing is to be expected of any: those for which the
  // function holds, which is asked with their ports. For tests, whose frames don't take the time that servers do.
  void AwaitNews(const std::function<bool(int)>& isHeld);

 private:
  struct Running {
    CURL* handle;
    curl_slist* headers;
    std::shared_ptr<HttpTransfer> transfer;
  };
  void Loop();
  void Begin(std::shared_ptr<HttpTransfer> transfer);
  void Finish(Running& running, CURLcode code);
  void End(Running& running) noexcept;

  CURLM* _multi;
  std::vector<Running> _running;  // the thread's own

  std::mutex _mutex;
  std::vector<std::shared_ptr<HttpTransfer>> _added;
  bool _closing = false;
  std::vector<std::shared_ptr<HttpTransfer>> _underWay;
  bool _hasNews = false;
  std::condition_variable _news;
  std::thread _thread;
};

}  // namespace engine
