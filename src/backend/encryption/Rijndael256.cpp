/*
 * Encrypts and decrypts blocks of 32 bytes, and texts as chains of such blocks. The substitution
 * boxes and the products for MixColumns are computed at compile time from arithmetic on bytes. The
 * constructor expands the key into one round key more than there are rounds; Encrypt goes through
 * them forwards and Decrypt backwards, undoing each step in the opposite order. EncryptText and
 * DecryptText add the padding and the chaining.
 */
#include "backend/encryption/Rijndael256.h"

#include <algorithm>
#include <bit>

#include "engine/base/Error.h"

namespace vantor {

namespace {

using Block = Rijndael256::Block;

constexpr size_t kColumns = Rijndael256::kSize / 4;
constexpr std::array<size_t, 4> kShifts = {0, 1, 3, 4};  // of the rows; AES has 0, 1, 2, 3

// Bytes are polynomials modulo x^8 + x^4 + x^3 + x + 1.
constexpr uint8_t Double(uint8_t a) { return static_cast<uint8_t>(a << 1 ^ (a >> 7) * 0x1B); }
// Adds up a doubled once for each bit of b that is set, where adding is XOR. For 0x80 times 3 that
// is 0x80 ^ 0x1B = 0x9B.
constexpr uint8_t Multiply(uint8_t a, uint8_t b) {
  uint8_t product = 0;
  for (; b != 0; b >>= 1, a = Double(a)) product ^= (b & 1) * a;
  return product;
}

struct Boxes {
  std::array<uint8_t, 256> there{}, back{};
};
// Multiplying by 3 visits each of the 255 bytes other than zero before it returns to 1, and
// inverse stays the inverse of power throughout. The first step has power 3 and inverse 0xF6,
// whose five rotations and 0x63 give 0x7B. Zero has no inverse and is set apart after the loop.
constexpr Boxes kBoxes = [] {
  Boxes boxes;
  uint8_t power = 1, inverse = 1;  // powers of 3, and of its inverse
  do {
    power ^= Double(power);
    inverse = Multiply(inverse, 0xF6);
    uint8_t value = 0x63;
    for (int turn = 0; turn < 5; ++turn) value ^= std::rotl(inverse, turn);
    boxes.there[power] = value;
  } while (power != 1);
  boxes.there[0] = 0x63;
  for (size_t i = 0; i < 256; ++i) boxes.back[boxes.there[i]] = static_cast<uint8_t>(i);
  return boxes;
}();

// XOR undoes itself, so the same function adds a round key in Encrypt and takes it away in
// Decrypt.
void Add(Block& block, const Block& other) {
  for (size_t i = 0; i < block.size(); ++i) block[i] ^= other[i];
}

// Each byte becomes the sum of its column's bytes, multiplied by these from its own place on.
void MixColumns(Block& block, const std::array<uint8_t, 4>& factors) {
  // Factors up to 15 cover both sets in use: 2, 3, 1, 1 and their inverse 14, 11, 13, 9.
  static constexpr auto kProducts = [] {
    std::array<std::array<uint8_t, 256>, 16> products{};
    for (size_t factor = 0; factor < 16; ++factor) {
      for (size_t i = 0; i < 256; ++i) {
        products[factor][i] = Multiply(static_cast<uint8_t>(i), static_cast<uint8_t>(factor));
      }
    }
    return products;
  }();
  for (size_t column = 0; column < block.size(); column += 4) {
    // Collected apart from the block, because all four rows need the old column. With 2, 3, 1, 1
    // the last row is twice byte 3, three times byte 0, and bytes 1 and 2.
    std::array<uint8_t, 4> mixed{};
    for (size_t row = 0; row < 4; ++row) {
      for (size_t i = 0; i < 4; ++i) mixed[row] ^= kProducts[factors[i]][block[column + (row + i) % 4]];
    }
    std::ranges::copy(mixed, block.begin() + column);
  }
}

}  // namespace

Rijndael256::Rijndael256(const Block& key) : _keys{key} {
  uint8_t constant = 1;
  for (size_t round = 1; round < _keys.size(); ++round, constant = Double(constant)) {
    const Block& last = _keys[round - 1];
    Block& next = _keys[round];
    // Each column is the same column of the last key XORed with the one before it. The first has
    // none before it and takes the last key's final column, rotated by a byte (i = 0 reads byte
    // 29, i = 3 reads byte 28) and substituted. Column 4, bytes 16 to 19, is substituted too.
    for (size_t i = 0; i < kSize; ++i) {
      uint8_t carried;
      if (i < 4) {
        carried = kBoxes.there[last[kSize - 4 + (i + 1) % 4]] ^ (i == 0 ? constant : 0);
      } else {
        carried = i / 4 == kColumns / 2 ? kBoxes.there[next[i - 4]] : next[i - 4];
      }
      next[i] = last[i] ^ carried;
    }
  }
}

void Rijndael256::Encrypt(Block& block) const {
  Add(block, _keys[0]);
  for (int round = 1; round <= kRounds; ++round) {
    const Block old = block;
    // Shifts the rows and substitutes in one pass, which needs the copy, as bytes move between
    // columns. Byte 1 comes from byte 5, and byte 30, in row 2, from (30 + 12) % 32 = 10.
    for (size_t i = 0; i < kSize; ++i) block[i] = kBoxes.there[old[(i + 4 * kShifts[i % 4]) % kSize]];
    if (round < kRounds) MixColumns(block, {2, 3, 1, 1});
    Add(block, _keys[round]);
  }
}

void Rijndael256::Decrypt(Block& block) const {
  for (int round = kRounds; round > 0; --round) {
    Add(block, _keys[round]);
    // The last round of Encrypt mixes nothing, so the first one here has nothing to undo.
    if (round < kRounds) MixColumns(block, {14, 11, 13, 9});
    const Block old = block;
    for (size_t i = 0; i < kSize; ++i) block[(i + 4 * kShifts[i % 4]) % kSize] = kBoxes.back[old[i]];
  }
  Add(block, _keys[0]);
}

std::string Rijndael256::EncryptText(std::string_view text, Block vector) const {
  // From 1 to 32, never 0: a text of 5 bytes gets 27 bytes of value 27, and one of 32 bytes gets a
  // whole block more. DecryptText can therefore count on padding being there.
  const size_t padding = kSize - text.size() % kSize;
  std::string bytes(text);
  bytes.append(padding, static_cast<char>(padding));
  for (auto place = bytes.begin(); place != bytes.end(); place += kSize) {
    // The vector is a copy and carries the chain: after each turn it holds the encrypted block
    // that goes into the next one.
    for (size_t i = 0; i < kSize; ++i) vector[i] ^= static_cast<uint8_t>(place[i]);
    Encrypt(vector);
    std::ranges::copy(vector, place);
  }
  return bytes;
}

std::string Rijndael256::DecryptText(std::string_view bytes, Block vector) const {
  if (bytes.empty() || bytes.size() % kSize != 0) throw engine::FormatError("The encrypted text isn't whole.");
  std::string text;
  text.reserve(bytes.size());
  for (; !bytes.empty(); bytes.remove_prefix(kSize)) {
    Block encrypted;
    std::copy_n(bytes.begin(), kSize, encrypted.begin());
    Block block = encrypted;
    Decrypt(block);
    Add(block, vector);
    text.append(block.begin(), block.end());
    // The chain needs the block as it was before decryption, which is why Decrypt works on a copy.
    vector = encrypted;
  }
  const size_t padding = static_cast<uint8_t>(text.back());
  // The range is checked first. With padding at most 32 and the text at least 32 bytes long, the
  // subtraction can't go below zero. Then each byte of the padding must equal the last.
  if (padding == 0 || padding > kSize ||
      text.find_first_not_of(text.back(), text.size() - padding) != std::string::npos) {
    throw engine::FormatError("The text was encrypted with another pass phrase, or is damaged.");
  }
  text.resize(text.size() - padding);
  return text;
}

}  // namespace vantor
