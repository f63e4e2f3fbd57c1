#pragma once

#include <string>
#include <string_view>

#include "backend/encryption/Rijndael256.h"
#include "engine/content/DataAsset.h"

namespace vantor {

class EncryptionSettings : public engine::DataAsset {
 public:
  static void Describe(engine::TypeBuilder& type);

  std::string passPhrase;  // 32 printable characters of ASCII
};

// Texts that only those can read who have the pass phrase. The same text comes out differently each time. Errors are
// logged and thrown.
//
// Any thread may call these; one other than the main thread brings the pass phrase along.
class ZelkorEncryption {
 public:
  static std::string Encrypt(std::string_view plainText, std::string_view passPhrase = PassPhrase());
  static std::string Decrypt(std::string_view cipherText, std::string_view passPhrase = PassPhrase());
  static Rijndael256::Block Generate256BitsOfRandomEntropy();

  // That of the settings; empty when there is none.
  static std::string PassPhrase();
};

}  // namespace vantor
