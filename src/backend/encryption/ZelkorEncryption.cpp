/*
 * Turns texts into Base64 and back with a key made from a pass phrase. Encrypt draws a new salt
 * and vector for each call and puts them in front of the encrypted bytes; Decrypt cuts them off
 * again and derives the same key from the salt. Both log an exception before they pass it on.
 */
#include "backend/encryption/ZelkorEncryption.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <algorithm>

#include "core/log/ZelLog.h"
#include "core/services/ConfigGetter.h"
#include "engine/base/Base64.h"
#include "engine/types/Describe.h"

namespace vantor {

namespace {

constexpr size_t kSize = Rijndael256::kSize;
// Goes into the key, so texts encrypted with one count can't be read with another.
constexpr int DERIVATION_ITERATIONS = 1000;

Rijndael256 CipherFor(std::string_view passPhrase, const Rijndael256::Block& salt) {
  if (passPhrase.empty()) throw engine::InvalidOperationError("The settings of the encryption have no pass phrase.");
  Rijndael256::Block key;
  if (PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()), salt.data(), kSize,
                             DERIVATION_ITERATIONS, kSize, key.data()) != 1) {
    throw engine::InvalidOperationError("No key could be made of the pass phrase.");
  }
  return Rijndael256(key);
}

// The exception is thrown on after the log, so the caller still has to handle the failure.
template <class F>
std::string Logged(F work) {
  try {
    return work();
  } catch (...) {
    ZelLog::Exception(std::current_exception());
    throw;
  }
}

}  // namespace

void EncryptionSettings::Describe(engine::TypeBuilder& type) {
  type.Class<EncryptionSettings>("Zelkor.Encryption.EncryptionSettings")
      .Base<engine::DataAsset>()
      .Field("passPhrase", &EncryptionSettings::passPhrase);
}

std::string ZelkorEncryption::PassPhrase() {
  const auto settings =
      ConfigGetter::GetConfigOrCreateInEditor<EncryptionSettings>("ZelkorServices/Core", "Encryption");
  // Without settings the phrase is empty, which CipherFor refuses with an exception.
  return settings ? settings->passPhrase : "";
}

Rijndael256::Block ZelkorEncryption::Generate256BitsOfRandomEntropy() {
  Rijndael256::Block bytes;
  if (RAND_bytes(bytes.data(), kSize) != 1) throw engine::InvalidOperationError("The system gives no random numbers.");
  return bytes;
}

std::string ZelkorEncryption::Encrypt(std::string_view plainText, std::string_view passPhrase) {
  return Logged([&] {
    const Rijndael256::Block salt = Generate256BitsOfRandomEntropy(), vector = Generate256BitsOfRandomEntropy();
    std::string bytes(salt.begin(), salt.end());
    bytes.append(vector.begin(), vector.end());
    // The order is salt, vector, encrypted blocks, and Decrypt relies on it. A text of 5 bytes
    // becomes 32 + 32 + 32 = 96 bytes before Base64.
    return engine::ToBase64(bytes + CipherFor(passPhrase, salt).EncryptText(plainText, vector));
  });
}

std::string ZelkorEncryption::Decrypt(std::string_view cipherText, std::string_view passPhrase) {
  return Logged([&] {
    const auto bytes = engine::FromBase64(cipherText);
    // Fewer than 64 bytes can't hold the salt and the vector. Exactly 64 pass here, but leave
    // nothing to decrypt, and DecryptText throws.
    if (!bytes || bytes->size() < 2 * kSize) throw engine::FormatError("This is no encrypted text.");
    Rijndael256::Block salt, vector;
    std::copy_n(bytes->begin(), kSize, salt.begin());
    std::copy_n(bytes->begin() + kSize, kSize, vector.begin());
    return CipherFor(passPhrase, salt).DecryptText(std::string_view(*bytes).substr(2 * kSize), vector);
  });
}

}  // namespace vantor
