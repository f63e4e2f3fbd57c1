#pragma once

#include <functional>
#include <vector>

#include "engine/base/Shared.h"

// A token is a claim on a shared state: while one is alive the state is on, and it goes off when the last one is
// disposed. Whoever asked for a token disposes it; nobody else needs to count.
namespace vantor {

class IToken : public engine::Shared {
 public:
  virtual void Dispose() = 0;  // the second time does nothing
};

// Disposes a token when it goes, on whatever way a function or a coroutine is left. An error of whoever hears of that
// ends in the log.
class TokenHold {
 public:
  explicit TokenHold(engine::Ptr<IToken> token) : _token(std::move(token)) {}
  TokenHold(TokenHold&&) noexcept = default;
  TokenHold& operator=(TokenHold&& other) noexcept {
    std::swap(_token, other._token);
    return *this;
  }
  ~TokenHold();

 private:
  engine::Ptr<IToken> _token;
};

// What the factories have in common: live tokens with their flags.
class TokenSet : public engine::Shared {
 public:
  using Changed = std::function<void(int current, int added, int removed)>;
  explicit TokenSet(Changed onChanged) : _onChanged(std::move(onChanged)) {}

  engine::Ptr<IToken> Request(int flags);  // when the listener throws, nothing is claimed
  int Flags() const noexcept { return _currentIntFlags; }
  void Clear();

 private:
  class InternalToken;
  void Release(InternalToken& token);
  void Recalculate();
  Changed _onChanged;
  int _currentIntFlags = 0;
  std::vector<engine::Ptr<InternalToken>> _tokens;
};

// Hands out tokens that carry flags of the enumeration E, and reports each change of what all live tokens claim
// together.
template <class E>
class FlagsTokenFactory {
 public:
  struct StateDifference {
    E currentFlags, addedFlags, removedFlags;
  };
  explicit FlagsTokenFactory(std::function<void(const StateDifference&)> onStateChanged = {})
      : _tokens(engine::New<TokenSet>([onStateChanged](int current, int added, int removed) {
          if (onStateChanged) onStateChanged({E(current), E(added), E(removed)});
        })) {}

  engine::Ptr<IToken> RequestToken(E flags) { return _tokens->Request(static_cast<int>(flags)); }
  bool HasFlags(E flags) const { return (_tokens->Flags() & static_cast<int>(flags)) != 0; }  // any of them
  void Clear() { _tokens->Clear(); }

 private:
  engine::Ptr<TokenSet> _tokens;
};

// One state, on or off.
class TokenFactory {
 public:
  explicit TokenFactory(std::function<void(bool)> onStateChanged = {})
      : _tokens(engine::New<TokenSet>([onStateChanged](int current, int, int) {
          if (onStateChanged) onStateChanged(current != 0);
        })) {}

  engine::Ptr<IToken> RequestToken() { return _tokens->Request(1); }
  bool IsStateActive() const { return _tokens->Flags() != 0; }
  void Clear() { _tokens->Clear(); }

 private:
  engine::Ptr<TokenSet> _tokens;
};

// Tokens that are released together, in the order in which they were added. It can be used again afterwards.
class TokenContainer : public IToken {
 public:
  TokenContainer() = default;
  explicit TokenContainer(std::vector<engine::Ptr<IToken>> tokens) : _tokens(std::move(tokens)) {}

  void Add(engine::Ptr<IToken> token) { _tokens.push_back(std::move(token)); }
  void Add(const std::vector<engine::Ptr<IToken>>& tokens) {
    _tokens.insert(_tokens.end(), tokens.begin(), tokens.end());
  }
  bool IsEmpty() const noexcept { return _tokens.empty(); }
  void Clear() {
    for (const auto& token : std::exchange(_tokens, {})) token->Dispose();
  }
  void Dispose() override { Clear(); }

 private:
  std::vector<engine::Ptr<IToken>> _tokens;
};

}  // namespace vantor
