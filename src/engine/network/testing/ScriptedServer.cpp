#include "engine/network/testing/ScriptedServer.h"

#include <arpa/inet.h>
#include <httplib.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include <condition_variable>
#include <ctime>
#include <deque>
#include <mutex>
#include <optional>
#include <stop_token>
#include <thread>

#include "engine/base/App.h"
#include "engine/base/Clock.h"
#include "engine/network/HttpTransfers.h"

namespace engine {

namespace {

constexpr double kForEver = 1e9;  // seconds

// Lets time pass only while all requests wait for answers that are meant to come late or never. So time-outs don't
// depend on how busy the machine is.
class Pace {
 public:
  // The function runs in the Input stage and keeps the frame there while an answer is still due.
  // With a delay of 2 begun at time 10, frames pass until the clock shows 12; from then on the
  // port no longer counts as held, and the frame waits for the answer to arrive.
  Pace() {
    App::Current().On(Stage::Input, [this] {
      App::Current().Static<HttpTransfers>().AwaitNews([this](int port) {
        std::lock_guard lock(_mutex);
        // The clock itself notifies nobody, so held threads are woken here to look at it again.
        _moved.notify_all();
        const auto until = _held.find(port);
        return until != _held.end() && _clock.RealTime() < until->second;
      });
    });
  }
  // From threads of the servers. The port is that of who asks.
  void Hold(int port, double seconds, const std::stop_token& stop) {
    std::unique_lock lock(_mutex);
    const double until = _clock.RealTime() + seconds;
    // From this entry on frames may pass. It is removed afterwards, because a later connection can
    // have the same port.
    _held[port] = until;
    // Returns when the time has come or the server stops, whichever is first.
    _moved.wait(lock, stop, [&] { return _clock.RealTime() >= until; });
    _held.erase(port);
  }

 private:
  Clock& _clock = App::Current().Clock();
  std::mutex _mutex;
  std::condition_variable_any _moved;
  std::map<int, double> _held;  // until when
};

// A thread for each request, so that no number of silent answers holds up the others.
class Threads : public httplib::TaskQueue {
 public:
  void enqueue(std::function<void()> serve) override {
    std::lock_guard lock(_mutex);
    // Counted before the thread exists, so that shutdown can't miss one that has yet to start.
    ++_count;
    std::thread([this, serve = std::move(serve)] {
      serve();
      // Notifies with the mutex locked: shutdown can't return, and this object can't be destroyed,
      // before the notification is made.
      std::lock_guard end(_mutex);
      --_count;
      _ended.notify_all();
    }).detach();
  }
  // The threads are detached and can't be joined; the count reaching 0 takes the place of that.
  void shutdown() override {
    std::unique_lock lock(_mutex);
    _ended.wait(lock, [this] { return _count == 0; });
  }

 private:
  std::mutex _mutex;
  std::condition_variable _ended;
  int _count = 0;
};

// True if the route makes up the last whole segments of the path. For the route shop, files/shop
// fits since a slash stands before it, but workshop doesn't.
bool IsBelow(std::string_view path, std::string_view route) {
  return path.ends_with(route) && (path.size() == route.size() || path[path.size() - route.size() - 1] == '/');
}

std::string Now() {
  // Taken as UTC, which is what the GMT in the text promises.
  const time_t now = std::time(nullptr);
  tm parts{};
  gmtime_r(&now, &parts);
  char text[64];
  return std::string(text, std::strftime(text, sizeof text, "%a, %d %b %Y %H:%M:%S GMT", &parts));
}

// Makes an https server whose certificate is signed with its own key, so that no client has a
// reason to trust it. It is valid from an hour ago for an hour from now.
std::unique_ptr<httplib::Server> WithOwnCertificate() {
  EVP_PKEY* key = EVP_EC_gen("P-256");
  X509* certificate = X509_new();
  ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
  X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
  X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
  X509_set_pubkey(certificate, key);
  X509_NAME* name = X509_get_subject_name(certificate);
  X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("127.0.0.1"), -1, -1, 0);
  // Copies the name, so the entry has to be in it by now. Signing comes last because the signature
  // covers all that was set before.
  X509_set_issuer_name(certificate, name);
  X509_sign(certificate, key, EVP_sha256());
  auto server = std::make_unique<httplib::SSLServer>(certificate, key);
  // The server's TLS context holds its own references to both.
  X509_free(certificate);
  EVP_PKEY_free(key);
  return server;
}

// While the server is stopped nobody else can take it: he would get what is sent there.
class KeptPort {
 public:
  // Binds the port but never listens, so that connections are refused while the server is stopped.
  // The option must be set before bind, or the two sockets couldn't share the port.
  explicit KeptPort(int port) : _socket(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int yes = 1;
    setsockopt(_socket, SOL_SOCKET, SO_REUSEPORT, &yes, sizeof yes);  // the server uses it, too
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    // A negative port is what the server reports when it could bind none.
    if (port < 0 || bind(_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
      throw InvalidOperationError("There is no port left.");
    }
  }
  // A copy would close the same socket a second time.
  KeptPort(const KeptPort&) = delete;
  KeptPort& operator=(const KeptPort&) = delete;
  ~KeptPort() { close(_socket); }

 private:
  const int _socket;
};

}  // namespace

// All that the server's threads need. It lives behind a pointer and keeps its address, which the
// handlers hold. The port, the server and its thread belong to whoever calls Start and Stop; the
// maps, the date and the list of requests are used under the mutex.
struct ScriptedServer::State {
  Scheme scheme;
  int port = 0;
  std::optional<KeptPort> keptPort;
  std::unique_ptr<httplib::Server> server;
  std::thread thread;

  Pace& pace = App::Current().Static<Pace>();
  std::stop_source stopping;

  mutable std::mutex mutex;
  std::map<std::string, Handler, std::less<>> handlers;
  std::map<std::string, std::deque<Answer>, std::less<>> once;
  std::map<std::string, std::string, std::less<>> files;
  std::string date;
  std::vector<Request> requests;

  // The entry of the longest route that stands for the path.
  template <class Map>
  static typename Map::iterator Find(Map& map, std::string_view path) {
    // For the path public/timestamp the route public/timestamp with 16 characters beats timestamp
    // with 9. Without a match the result is end.
    auto best = map.end();
    for (auto entry = map.begin(); entry != map.end(); ++entry) {
      if (IsBelow(path, entry->first) && (best == map.end() || entry->first.size() > best->first.size())) best = entry;
    }
    return best;
  }

  Answer FileAnswer(const Request& request, const std::string& content) const {
    // Equal content gives an equal tag, so a file set again without a change still counts as
    // unchanged.
    const std::string tag = "\"" + std::to_string(std::hash<std::string>()(content)) + "\"";
    if (request.Header("If-None-Match") == tag) return {.status = 304, .headers = {{"ETag", tag}}};
    return {.body = content, .headers = {{"ETag", tag}}, .type = "application/octet-stream"};
  }

  // Looks first for answers meant for one use, then for handlers, then for a file with exactly
  // this path. The handler is copied and called after the lock is gone, so it may use the server
  // itself, and a slow one doesn't hold up other requests.
  Answer Choose(const Request& request) {
    Handler handler;
    {
      std::lock_guard lock(mutex);
      // Recorded before the answer is chosen or delayed, so tests also see requests that stay
      // unanswered.
      requests.push_back(request);
      const std::string_view path = std::string_view(request.path).substr(1);
      if (const auto found = Find(once, path); found != once.end()) {
        Answer answer = std::move(found->second.front());
        found->second.pop_front();
        // An empty queue is removed, so front always finds an answer and the route falls back to
        // its handler.
        if (found->second.empty()) once.erase(found);
        return answer;
      }
      if (const auto found = Find(handlers, path); found != handlers.end()) {
        handler = found->second;
      } else if (const auto file = files.find(path); file != files.end()) {
        return FileAnswer(request, file->second);
      } else {
        for (const auto& [name, content] : files) {
          // The folder of files/settings.json is "files/", and any other path in it is refused
          // with 403. For a name without a slash the folder is empty text, with which every path
          // begins.
          if (path.starts_with(name.substr(0, name.rfind('/') + 1))) return {.status = 403};
        }
        return {.status = request.method == "HEAD" ? 200 : 404};
      }
    }
    return handler(request);
  }

  void Serve(const httplib::Request& from, httplib::Response& to) {
    Request request{from.method, from.target, from.path, from.body, {}, {}};
    request.headers.insert(from.headers.begin(), from.headers.end());
    // Query and form fields and the parts of a multipart form end up together, so a handler reads
    // them all with Parameter.
    request.parameters.insert(from.params.begin(), from.params.end());
    for (const auto& [name, part] : from.files) request.parameters.emplace(name, part.content);
    const Answer answer = Choose(request);
    // Silence is a delay of a billion seconds, which in practice only Stop ends.
    const double delay = answer.fault == Fault::Silence ? kForEver : answer.delay;
    if (delay > 0) pace.Hold(from.remote_port, delay, stopping.get_token());
    {
      std::lock_guard lock(mutex);
      to.set_header("Date", date.empty() ? Now() : date);
    }
    to.status = answer.status;
    for (const auto& [name, value] : answer.headers) to.set_header(name, value);
    // Silence ends with the server, and must not end as an answer: the program could believe it.
    if (answer.fault == Fault::None) return to.set_content(answer.body, answer.type);
    // Promises one byte more than there is and then reports failure, so the connection closes
    // early and the client sees a partial answer. The body is copied into the function, since
    // answer is gone when it runs.
    to.set_content_provider(answer.body.size() + 1, answer.type,
                            [body = answer.body](size_t, size_t, httplib::DataSink& sink) {
                              sink.write(body.data(), body.size());
                              return false;
                            });
  }
};

// A missing parameter and an empty one both give empty text, as with Header below.
std::string ScriptedServer::Request::Parameter(std::string_view name) const {
  const auto found = parameters.find(name);
  return found != parameters.end() ? found->second : "";
}
std::string ScriptedServer::Request::Header(std::string_view name) const {
  const auto found = headers.find(name);
  return found != headers.end() ? found->second : "";
}

// Sets the routes that every test finds in place, then starts, so that they are there before the
// first request. A test replaces one by calling On with the same route.
ScriptedServer::ScriptedServer(Scheme scheme) : _state(std::make_unique<State>()) {
  _state->scheme = scheme;
  On("public/timestamp", [](const Request&) -> Answer {
    return {.body = Envelope("{\"timestamp\": " + std::to_string(std::time(nullptr)) + "}")};
  });
  On("ip", {.body = "203.0.113.7", .type = "text/plain"});
  On("json.gp", [](const Request& request) -> Answer {
    return {.body = R"({"geoplugin_request": ")" + request.Parameter("ip") +
                    R"(", "geoplugin_status": 200, "geoplugin_city": "Utrecht", "geoplugin_region": "Utrecht",
                        "geoplugin_countryCode": "NL", "geoplugin_countryName": "Netherlands",
                        "geoplugin_continentCode": "EU", "geoplugin_continentName": "Europe"})"};
  });
  Start();
}

ScriptedServer::~ScriptedServer() { Stop(); }

void ScriptedServer::Start() {
  if (_state->server) return;
  // A stop that was requested can't be taken back, so each start needs a new source.
  _state->stopping = {};
  _state->server = _state->scheme == Scheme::Http ? std::make_unique<httplib::Server>() : WithOwnCertificate();
  httplib::Server& server = *_state->server;
  server.new_task_queue = [] { return new Threads; };
  // No seconds and 10,000 microseconds, which is 10 ms.
  server.set_idle_interval(0, 10'000);  // so soon it notices Stop
  server.set_keep_alive_max_count(1);   // no connection outlives its answer, or Stop would wait for it
  const auto serve = [state = _state.get()](const httplib::Request& from, httplib::Response& to) {
    state->Serve(from, to);
  };
  // httplib passes HEAD to the handlers for GET, so it needs none of its own.
  server.Get(".*", serve).Post(".*", serve).Put(".*", serve).Patch(".*", serve).Delete(".*", serve);
  // The first start takes any free port and reserves it. Later ones bind the same port, so
  // addresses handed out before stay right.
  if (_state->port == 0) {
    _state->port = server.bind_to_any_port("127.0.0.1");
    _state->keptPort.emplace(_state->port);
  } else if (!server.bind_to_port("127.0.0.1", _state->port)) {
    throw InvalidOperationError("The port is taken.");
  }
  // The loop below waits until the server really listens; otherwise a Stop right after Start could
  // come too early for it.
  _state->thread = std::thread([&server] { server.listen_after_bind(); });
  while (!server.is_running()) std::this_thread::yield();
}

// The order matters: held answers are woken first, because the server's thread ends only when all
// request threads have, and a silent one would keep it for ever. The server is destroyed after the
// join, as its thread uses it until then. Without a running server nothing happens.
void ScriptedServer::Stop() {
  if (!_state->server) return;
  _state->stopping.request_stop();
  _state->server->stop();
  _state->thread.join();
  _state->server.reset();
}

std::string ScriptedServer::Address(std::string_view path) const {
  std::string address = _state->scheme == Scheme::Http ? "http" : "https";
  address += "://127.0.0.1:" + std::to_string(_state->port);
  if (!path.empty()) (address += '/') += path;
  return address;
}

void ScriptedServer::On(std::string route, Answer answer) {
  On(std::move(route), [answer = std::move(answer)](const Request&) { return answer; });
}
// Replaces an earlier handler for the same route. The lock allows this while requests are being
// served.
void ScriptedServer::On(std::string route, Handler handler) {
  std::lock_guard lock(_state->mutex);
  _state->handlers[std::move(route)] = std::move(handler);
}
// Several answers for one route are given in the order they were added, one for each request.
void ScriptedServer::Once(std::string route, Answer answer) {
  std::lock_guard lock(_state->mutex);
  _state->once[std::move(route)].push_back(std::move(answer));
}
void ScriptedServer::SetFile(std::string path, std::string content) {
  std::lock_guard lock(_state->mutex);
  _state->files[std::move(path)] = std::move(content);
}
// Empty text brings back the real time.
void ScriptedServer::SetDate(std::string date) {
  std::lock_guard lock(_state->mutex);
  _state->date = std::move(date);
}

// Empty route: all requests. The result is a copy in order of arrival, so it doesn't grow as more
// come in.
std::vector<ScriptedServer::Request> ScriptedServer::Requests(std::string_view route) const {
  std::lock_guard lock(_state->mutex);
  std::vector<Request> found = _state->requests;
  std::erase_if(found, [&](const Request& request) { return !route.empty() && !IsBelow(request.path, route); });
  return found;
}

// The data is inserted as it is and must be JSON already: 5 with status 200 gives {"status": 200,
// "data": 5}.
std::string ScriptedServer::Envelope(std::string_view data, int status) {
  return "{\"status\": " + std::to_string(status) + ", \"data\": " + std::string(data) + "}";
}
// The message goes between quotation marks unchanged, so it has to be escaped by the caller where
// JSON asks for it.
std::string ScriptedServer::ErrorEnvelope(std::string_view message, int status) {
  return "{\"status\": " + std::to_string(status) + R"(, "errors": [{"code": 1, "message": ")" + std::string(message) +
         "\"}]}";
}

}  // namespace engine
