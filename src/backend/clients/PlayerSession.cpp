/*
 * Reads, writes and deletes the tokens of players and team members through static calls to the
 * local store, keeping no copy here. The renewal function is the only thing held in memory: it
 * belongs to the current App, and Renew hands it the refused token.
 */
#include "backend/clients/PlayerSession.h"

#include "engine/base/App.h"
#include "framework/storage/DataCacheLocal.h"

namespace vantor {

namespace {

struct Renewer {
  PlayerSession::Renewal renew;
};

}  // namespace

std::string PlayerSession::GetToken() { return DataCacheLocal::GetStringStatic(PLAYER_TOKEN); }
void PlayerSession::SetToken(std::string token) { DataCacheLocal::SetStringStatic(PLAYER_TOKEN, std::move(token)); }
void PlayerSession::LogOut() { DataCacheLocal::DeleteKeyStatic(PLAYER_TOKEN); }

void PlayerSession::SetRenewal(Renewal renewal) { engine::App::Current().Static<Renewer>().renew = std::move(renewal); }
engine::Task<bool> PlayerSession::Renew(std::string refusedToken) {
  const Renewal& renew = engine::App::Current().Static<Renewer>().renew;
  // Without a renewal the answer is a finished false; calling an empty std::function would throw.
  return renew ? renew(std::move(refusedToken)) : engine::Task<bool>::From(false);
}

std::string ZelkorAdminSession::GetToken() { return DataCacheLocal::GetStringFromFileStatic(MEMBER_TOKEN); }
void ZelkorAdminSession::SetToken(std::string token) { DataCacheLocal::SetStringInFileStatic(MEMBER_TOKEN, token); }
void ZelkorAdminSession::LogOut() { DataCacheLocal::DeleteKeyStatic(MEMBER_TOKEN); }

}  // namespace vantor
