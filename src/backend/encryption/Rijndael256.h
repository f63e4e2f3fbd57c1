#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

namespace vantor {

// The Rijndael cipher with blocks and keys of 256 bits. AES is the same cipher with smaller blocks, and can't read
// this.
class Rijndael256 {
 public:
  static constexpr size_t kSize = 32;  // of blocks and keys, in bytes
  using Block = std::array<uint8_t, kSize>;

  explicit Rijndael256(const Block& key);

  void Encrypt(Block& block) const;
  void Decrypt(Block& block) const;

  // Chained blocks (CBC) with PKCS#7 padding. What doesn't end with a valid padding throws FormatError.
  std::string EncryptText(std::string_view text, Block vector) const;
  std::string DecryptText(std::string_view bytes, Block vector) const;

 private:
  static constexpr int kRounds = 14;
  std::array<Block, kRounds + 1> _keys;
};

}  // namespace vantor
