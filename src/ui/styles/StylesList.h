/*
 * Names the strings under which the game's styles are loaded, for instance by
 * Stylizer::ApplyStyleAsync. Each string is the name of its namespace, an underscore and the name
 * of the style. A wrong string still compiles and shows up just when the load finds nothing.
 */
#pragma once

// The addresses of the game's styles.
namespace vantor::StylesList {

namespace ButtonActions {
inline constexpr const char* action = "ButtonActions_Action";
inline constexpr const char* ad = "ButtonActions_Ad";
inline constexpr const char* cancellation = "ButtonActions_Cancellation";
inline constexpr const char* cantPay = "ButtonActions_CantPay";
inline constexpr const char* common = "ButtonActions_Common";
inline constexpr const char* debug = "ButtonActions_Debug";
inline constexpr const char* importantAction = "ButtonActions_ImportantAction";
// The spelling is part of the address, so the string has to change together with the asset's.
inline constexpr const char* innactive = "ButtonActions_Innactive";
inline constexpr const char* special = "ButtonActions_Special";
}  // namespace ButtonActions

namespace ButtonSparks {
inline constexpr const char* hasSparks = "ButtonSparks_HasSparks";
inline constexpr const char* noSparks = "ButtonSparks_NoSparks";
}  // namespace ButtonSparks

namespace CurrencyPrice {
inline constexpr const char* common = "CurrencyPrice_Common";
inline constexpr const char* trainRoad = "CurrencyPrice_TrainRoad";
}  // namespace CurrencyPrice

namespace EquipmentRarity {
// The name common also exists in ButtonActions and CurrencyPrice, with other addresses, so keep
// the namespace in front.
inline constexpr const char* common = "EquipmentRarity_Common";
inline constexpr const char* epic = "EquipmentRarity_Epic";
inline constexpr const char* legendary = "EquipmentRarity_Legendary";
inline constexpr const char* locked = "EquipmentRarity_Locked";
inline constexpr const char* mythic = "EquipmentRarity_Mythic";
// A style with its own address to load, not an empty value.
inline constexpr const char* none = "EquipmentRarity_None";
inline constexpr const char* rare = "EquipmentRarity_Rare";
inline constexpr const char* uncommon = "EquipmentRarity_Uncommon";
}  // namespace EquipmentRarity

}  // namespace vantor::StylesList
