#include "backend/clients/PlayerSession.h"

#include "framework/storage/DataCacheLocal.h"

namespace vantor {

std::string PlayerSession::GetToken() { return DataCacheLocal::GetStringStatic(PLAYER_TOKEN); }
void PlayerSession::SetToken(std::string token) { DataCacheLocal::SetStringStatic(PLAYER_TOKEN, std::move(token)); }
void PlayerSession::LogOut() { DataCacheLocal::DeleteKeyStatic(PLAYER_TOKEN); }

std::string ZelkorAdminSession::GetToken() { return DataCacheLocal::GetStringFromFileStatic(MEMBER_TOKEN); }
void ZelkorAdminSession::SetToken(std::string token) { DataCacheLocal::SetStringInFileStatic(MEMBER_TOKEN, token); }
void ZelkorAdminSession::LogOut() { DataCacheLocal::DeleteKeyStatic(MEMBER_TOKEN); }

}  // namespace vantor
