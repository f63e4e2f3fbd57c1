#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/base/App.h"
#include "engine/base/Error.h"
#include "engine/base/Task.h"

namespace vantor {

// A plug-in that is missing, or threw.
class PluginError : public engine::Error {
 public:
  using engine::Error::Error;
  const char* Kind() const noexcept override { return "PluginError"; }
};

// What a plug-in calls back with, through onFinished or onError of its callback.
struct PluginReply {
  std::string text;
  bool isError = false;
  double delay = 0;       // seconds until it comes
  bool isSilent = false;  // it never comes
};

// The platform's native plug-ins: static methods of classes, by full name such as "vantor.plugins.AppChecker". No
// device is behind them here, so each answers as one would that knows nothing. Tests put others in their place:
//
//   Plugins::Current().Set("vantor.plugins.StoreLocation", "GetStoreLocation",
//                          [](const std::string&) { return PluginReply{.text = "FR", .delay = 0.5}; });
class Plugins {
 public:
  // Seconds that an answer may take.
  static constexpr double kPatience = 2;
  using Method = std::function<PluginReply(const std::string& argument)>;

  Plugins();
  static Plugins& Current() { return engine::App::Current().Static<Plugins>(); }

  void Set(const std::string& className, const std::string& method, Method answer);
  // The text that a method returns. Throws PluginError when there is no such method; what it throws itself comes
  // through.
  std::string Call(const std::string& className, const std::string& method, const std::string& argument = {});
  // The same for methods that call back, which they do once and on a thread of their own. Fails with a TimeoutError
  // when that takes too long.
  engine::Task<PluginReply> Ask(const std::string& className, const std::string& method,
                                const std::string& argument = {});

 private:
  const Method& Find(const std::string& className, const std::string& method) const;
  std::map<std::string, Method> _methods;
};

}  // namespace vantor
