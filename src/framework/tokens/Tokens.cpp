/*
 * Keeps the live tokens in a list and works out their combined flags from it after each change, so
 * no flag needs a counter. Requesting and disposing both end in Recalculate, which calls the
 * listener only when the combination differs.
 */
#include "framework/tokens/Tokens.h"

#include "engine/base/Event.h"

namespace vantor {

TokenHold::~TokenHold() {
  try {
    if (_token) _token->Dispose();
  } catch (...) {
    engine::LogCallbackError();
  }
}

class TokenSet::InternalToken : public IToken {
 public:
  InternalToken(int flags, engine::Ref<TokenSet> owner) : intFlags(flags), _owner(std::move(owner)) {}
  void Dispose() override {
    // _owner is emptied before the release, so a second Dispose, even one made by the listener,
    // finds nothing to do.
    if (const auto owner = std::exchange(_owner, {}).Lock()) owner->Release(*this);
  }
  const int intFlags;

 private:
  engine::Ref<TokenSet> _owner;
};

engine::Ptr<IToken> TokenSet::Request(int flags) {
  auto token = engine::New<InternalToken>(flags, engine::Ref<TokenSet>(this));
  _tokens.push_back(token);
  try {
    Recalculate();
  } catch (...) {
    // The token is already in the list. Its disposal takes it out and recalculates, which tells
    // the listener of the way back; an error there is logged, and the first one goes on to the
    // caller.
    const TokenHold undo(std::move(token));  // the listener may have done half of it
    throw;
  }
  return token;
}

void TokenSet::Release(InternalToken& token) {
  std::erase(_tokens, engine::Ptr<InternalToken>(&token));
  Recalculate();
}

void TokenSet::Recalculate() {
  int flags = 0;
  for (const auto& token : _tokens) flags |= token->intFlags;
  // Stored before the listener runs, so Flags() already gives the new state there, and a listener
  // that throws can't leave the old one. From 1 to 2, the call reports 2 as added and 1 as
  // removed.
  const int old = std::exchange(_currentIntFlags, flags);
  if (old != flags) _onChanged(flags, flags & ~old, old & ~flags);
}

void TokenSet::Clear() {
  // Goes through a copy, because each Dispose erases from _tokens.
  for (const auto& token : std::vector(_tokens)) token->Dispose();
}

}  // namespace vantor
