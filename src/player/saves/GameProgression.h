#pragma once

#include <typeinfo>
#include <vector>

#include "engine/base/Error.h"
#include "player/saves/AGameProgression.h"

namespace vantor {

class DataCache;

// The saves of the game, one of each class. They stay on the device.
class GameProgression : public engine::Shared {
 public:
  using Progressions = std::vector<engine::Ptr<AGameProgression>>;
  static constexpr const char* VERSION_KEY = "version";

  GameProgression(Progressions progressions, engine::Ref<DataCache> dataCache);

  void Add(engine::Ptr<AGameProgression> progression);  // throws DuplicateKeyError for a second one of its class
  template <class T>
  engine::Ref<T> Get() const {
    return static_cast<T*>(&Find(typeid(T)));
  }

  // One that can't be read begins anew, and its text is put aside under a key of its own.
  void Load();
  void SaveDirtyProgressions();
  void SaveProgressions();  // all of them, and they are on the disk when it returns
  // For a sequence that must not be saved half-way. What changed before is saved first, and everything afterwards.
  void LockSaves();
  void UnlockSaves();
  void Reset();

  // All saves as one text. Loading it replaces what is stored; from then on nothing here is written any more, since the
  // next start is to find it.
  std::string GeneratePlayerSnapshot();
  void LoadFromPlayerSnapshot(const std::string& data);
  // What is in memory isn't what is stored any more, and must not replace it.
  void Hold() noexcept { _isHeld = true; }

 private:
  AGameProgression& Find(const std::type_info& type) const;  // throws KeyNotFoundError
  void LoadOrSetAside(AGameProgression& progression, bool isOfThisVersion);
  void Write(AGameProgression& progression);

  Progressions _progressions;
  engine::Ref<DataCache> _dataCache;
  std::string _version;
  bool _isHeld = false;
};

}  // namespace vantor
