/*
 * Finds a readable name for a code address. FunctionAt asks the dynamic linker first; if that has
 * no symbol and the address lies in its own module, it searches the table that OwnFunctions has
 * read from the executable. Names from both go through Readable. Without a name the result is the
 * module's file and an offset, or "?" for an address in no module.
 */
#include "engine/base/Symbols.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <elf.h>
#include <link.h>

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <vector>

namespace engine {

namespace {

// The dynamic linker knows only functions that others may call. Those of one source file, and the parts in which a
// coroutine goes on, stand in the table for debuggers, as long as the program isn't stripped.
class OwnFunctions {
 public:
  // Each early return leaves the tables empty, and Find then returns null.
  OwnFunctions() {
    std::ifstream file("/proc/self/exe", std::ios::binary);
    const auto header = Read<ElfW(Ehdr)>(file, 0, 1);
    if (header.empty() || std::memcmp(header[0].e_ident, ELFMAG, SELFMAG) != 0) return;
    const auto sections = Read<ElfW(Shdr)>(file, header[0].e_shoff, header[0].e_shnum);
    const auto table = std::ranges::find(sections, static_cast<uint32_t>(SHT_SYMTAB), &ElfW(Shdr)::sh_type);
    if (table == sections.end() || table->sh_link >= sections.size()) return;
    // A symbol table's sh_link is the index of the section that holds its names.
    const auto& names = sections[table->sh_link];
    _names = Read<char>(file, names.sh_offset, names.sh_size);
    _functions = Read<ElfW(Sym)>(file, table->sh_offset, table->sh_size / sizeof(ElfW(Sym)));
    // The low four bits of st_info are the symbol's type.
    std::erase_if(_functions, [](const ElfW(Sym) & symbol) { return (symbol.st_info & 0xf) != STT_FUNC; });
    std::ranges::sort(_functions, {}, &ElfW(Sym)::st_value);
    // Makes sure that the last name ends inside the buffer.
    if (!_names.empty()) _names.back() = '\0';
  }

  const char* Find(uintptr_t place) const {
    // The symbol before the first one beyond the place is the only candidate. With functions at
    // 0x100 (size 0x20) and 0x200, 0x110 belongs to the first, while 0x150 lies in the gap and has
    // none.
    const auto next = std::ranges::upper_bound(_functions, place, {}, &ElfW(Sym)::st_value);
    if (next == _functions.begin()) return nullptr;
    const ElfW(Sym)& symbol = *std::prev(next);
    return place < symbol.st_value + symbol.st_size && symbol.st_name < _names.size() ? &_names[symbol.st_name]
                                                                                      : nullptr;
  }

 private:
  template <class T>
  static std::vector<T> Read(std::ifstream& file, uint64_t offset, uint64_t count) {
    std::vector<T> result(count);
    file.seekg(static_cast<std::streamoff>(offset));
    file.read(reinterpret_cast<char*>(result.data()), static_cast<std::streamsize>(count * sizeof(T)));
    if (!file) result.clear();
    return result;
  }

  std::vector<char> _names;
  std::vector<ElfW(Sym)> _functions;
};

std::string Readable(std::string symbol) {
  const size_t dot = symbol.find('.');  // of a part that the compiler made of the function
  const std::string part = dot != symbol.npos ? " [" + symbol.substr(dot) + "]" : "";
  // Without a dot, min picks the full size and nothing is cut.
  symbol.resize(std::min(dot, symbol.size()));
  int status = 0;
  char* text = abi::__cxa_demangle(symbol.c_str(), nullptr, nullptr, &status);
  // A name that can't be demangled stays as it is.
  if (status == 0 && text != nullptr) symbol = text;
  std::free(text);
  return symbol + part;
}

}  // namespace

std::string FunctionAt(const void* address) {
  Dl_info module{}, own{};
  if (dladdr(address, &module) == 0) return "?";
  if (module.dli_sname != nullptr) return Readable(module.dli_sname);
  const uintptr_t place = reinterpret_cast<uintptr_t>(address) - reinterpret_cast<uintptr_t>(module.dli_fbase);
  // The table describes /proc/self/exe, so it serves only addresses in the module that FunctionAt
  // itself is in.
  if (dladdr(reinterpret_cast<const void*>(&FunctionAt), &own) != 0 && own.dli_fbase == module.dli_fbase) {
    // Read once, when first needed, and kept for later calls.
    static const OwnFunctions functions;
    if (const char* name = functions.Find(place)) return Readable(name);
  }
  const char* file = module.dli_fname != nullptr ? module.dli_fname : "?";
  const char* slash = std::strrchr(file, '/');
  char offset[32];
  std::snprintf(offset, sizeof(offset), "+0x%zx", static_cast<size_t>(place));
  return (slash != nullptr ? slash + 1 : file) + std::string(offset);
}

}  // namespace engine
