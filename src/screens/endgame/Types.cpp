/*
 * Registers the types of the end-game screens, together with the base that the sub pages name in
 * their Describe, with the current type registry in a single call.
 */
#include "engine/types/Type.h"
#include "screens/endgame/DefeatGameSubPage.h"
#include "screens/endgame/EndGamePage.h"
#include "screens/endgame/FinalePopup.h"
#include "screens/endgame/HeroCamera.h"
#include "screens/endgame/NewChapterPopup.h"
#include "screens/endgame/ReviveGameSubPage.h"
#include "screens/endgame/VictoryGameSubPage.h"

namespace vantor {

void RegisterScreensEndgameTypes() {
  engine::TypeRegistry::Current()
      .Add<EndGamePage, AEndGameSubPage, VictoryGameSubPage, DefeatGameSubPage, ReviveGameSubPage, HeroCamera,
           NewChapterPopup, FinalePopup>();
}

}  // namespace vantor
