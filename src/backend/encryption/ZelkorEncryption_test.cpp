/*
 * Checks the block cipher by itself against a fixed vector, then the text encryption: round trips,
 * a stored text that has to stay readable, and inputs that have to fail. The phrase is passed in
 * each call, so no settings are needed. The failure test goes through a table of cases and expects
 * an exception and one log entry for each.
 */
#include "backend/encryption/ZelkorEncryption.h"

#include <gtest/gtest.h>

#include "engine/base/Base64.h"
#include "engine/base/Testing.h"

namespace vantor {
namespace {

constexpr std::string_view kPhrase = "0123456789abcdefghijklmnopqrstuv";

// Takes two hex digits for each byte, so "3243" begins a block with 0x32, 0x43. The text needs two
// digits for each byte of the block.
Rijndael256::Block Bytes(std::string_view hex) {
  Rijndael256::Block bytes;
  for (size_t i = 0; i < bytes.size(); ++i) {
    bytes[i] = static_cast<uint8_t>(std::stoi(std::string(hex.substr(2 * i, 2)), nullptr, 16));
  }
  return bytes;
}

// The vector that the cipher's authors published for blocks and keys of this size.
TEST(Rijndael256Test, GivesThePublishedBlock) {
  const auto plain = Bytes("3243f6a8885a308d313198a2e03707344a4093822299f31d0082efa98ec4e6c8");
  const Rijndael256 cipher(Bytes("2b7e151628aed2a6abf7158809cf4f3c762e7160f38b4da56a784d9045190cfe"));
  auto block = plain;
  cipher.Encrypt(block);
  EXPECT_EQ(block, Bytes("a49406115dfb30a40418aafa4869b7c6a886ff31602a7dd19c889dc64f7e4e7a"));
  cipher.Decrypt(block);
  EXPECT_EQ(block, plain);
}

TEST(ZelkorEncryptionTest, TextsComeBackAndLookDifferentEachTime) {
  for (const std::string& text : {std::string(), std::string("Zuckerstück"), std::string(32, 'a')}) {
    const std::string once = ZelkorEncryption::Encrypt(text, kPhrase), again = ZelkorEncryption::Encrypt(text, kPhrase);
    EXPECT_NE(once, again);
    // In front of the padded text lie 64 bytes, and the padding adds at least one byte. The empty
    // text and the 12 bytes of "Zuckerstück" both give 64 + 32 = 96, while 32 letters fill a block
    // and need another: 64 + 64 = 128.
    EXPECT_EQ(engine::FromBase64(once)->size(), 64 + (text.size() / 32 + 1) * 32);
    EXPECT_EQ(ZelkorEncryption::Decrypt(once, kPhrase), text);
    EXPECT_EQ(ZelkorEncryption::Decrypt(again, kPhrase), text);
  }
}

// Made by another program.
constexpr std::string_view kStored =
    "AAECAwQFBgcICQoLDA0ODxAREhMUFRYXGBkaGxwdHh9kZWZnaGlqa2xtbm9wcXJzdHV2d3h5ent8fX5/gIGCg2k6HmF4nsaSlvEeoV/"
    "W46TQ3W2EtURZPbIv508A6JB/CfJn+FYt3dbgpCM2rLcUOdvT0Jc7fZxt+OI+X1Aepfw=";

TEST(ZelkorEncryptionTest, ReadsWhatOthersWrote) {
  EXPECT_EQ(ZelkorEncryption::Decrypt(kStored, kPhrase), "Zuckerstück and a train of forty waggons");
}

TEST(ZelkorEncryptionTest, WhatCantBeReadIsLoggedAndThrown) {
  engine::TestApp test;
  std::string damaged = *engine::FromBase64(kStored);
  // One flipped bit keeps the length, so this case has to fail by its content and not by its size.
  damaged.back() ^= 1;
  const struct {
    std::string text;
    std::string_view phrase;
  } cases[] = {
      {"no base 64!", kPhrase},
      {engine::ToBase64(std::string(63, 'a')), kPhrase},
      {engine::ToBase64(std::string(64, 'a')), kPhrase},
      {engine::ToBase64(std::string(65, 'a')), kPhrase},
      {engine::ToBase64(damaged), kPhrase},
      {std::string(kStored), "another phrase"},
      {std::string(kStored), ""},
  };
  for (const auto& [text, phrase] : cases) {
    // Emptied for each case, so that the count below belongs to this one alone.
    test.log.clear();
    EXPECT_THROW(ZelkorEncryption::Decrypt(text, phrase), engine::Error) << text;
    EXPECT_EQ(test.log.size(), 1u) << text;
  }
}

}  // namespace
}  // namespace vantor
