/*
 * Keeps colliders in linked lists by level and cell, so that a search needs to look at few of
 * them. Put picks the level by the box's larger side on the ground and finds an entry, which Link
 * and Unlink tie into its cell's list or take out. A level's reach and cell limits only grow
 * meanwhile, until Measure works them out anew.
 */
#include "engine/collision/CellGrid.h"

namespace engine {

void CellGrid::Put(Collider& collider, const Bounds& box, int& place) {
  int level = 0;
  // A box 5 metres wide and 3 deep has size 5, too large for cells of 2, so it goes to those of 8.
  const float size = std::max(box.extents.x, box.extents.z) * 2;
  while (level + 1 < static_cast<int>(std::size(_levels)) && !(size <= _levels[level].size)) ++level;
  _levels[level].reach = std::max(_levels[level].reach, size / 2);
  const int x = _levels[level].CellOf(box.center.x), z = _levels[level].CellOf(box.center.z);

  if (place != kNowhere) {
    Entry& entry = _entries[static_cast<size_t>(place)];
    entry.min = box.Min();
    entry.max = box.Max();
    // Within the same cell the new box is enough, and the lists stay as they are.
    if (entry.level == level && entry.x == x && entry.z == z) return;
    // Needs the entry's old cell and neighbours, so it comes before they are overwritten below.
    Unlink(place);
  } else if (_free != kNowhere) {
    place = _free;
    _free = _entries[static_cast<size_t>(place)].next;
  } else {
    place = static_cast<int>(_entries.size());
    _entries.emplace_back();
  }
  _entries[static_cast<size_t>(place)] = {box.Min(), kNowhere, box.Max(), kNowhere, &collider, x, z, level};
  Link(place);
}

void CellGrid::Remove(int& place) {
  if (place == kNowhere) return;
  Unlink(place);
  // Entries are never erased, so the places that other colliders keep stay valid; a free one uses
  // next to lead to the next free one.
  _entries[static_cast<size_t>(place)].next = _free;
  _free = place;
  place = kNowhere;
}

void CellGrid::Link(int place) {
  Entry& entry = _entries[static_cast<size_t>(place)];
  Level& level = _levels[entry.level];
  if (level.first.empty()) level.first.assign(kTiles * kTiles, kNowhere);
  int& first = level.first[ListOf(entry.x, entry.z)];
  entry.next = first;
  entry.previous = kNowhere;
  if (first != kNowhere) _entries[static_cast<size_t>(first)].previous = place;
  first = place;

  if (level.count++ == 0) level.minX = level.maxX = entry.x, level.minZ = level.maxZ = entry.z;
  level.minX = std::min(level.minX, entry.x), level.maxX = std::max(level.maxX, entry.x);
  level.minZ = std::min(level.minZ, entry.z), level.maxZ = std::max(level.maxZ, entry.z);
  // Measure walks the whole level, so it waits: with 100 entries, the 401st link sets it off.
  if (++level.changes > static_cast<int>(_entries.size()) * 4) Measure(entry.level);
}

void CellGrid::Unlink(int place) {
  const Entry& entry = _entries[static_cast<size_t>(place)];
  Level& level = _levels[entry.level];
  --level.count;
  if (entry.next != kNowhere) _entries[static_cast<size_t>(entry.next)].previous = entry.previous;
  // What leads to this entry: the previous one's next or, for the first, the head of the list.
  int& before = entry.previous != kNowhere ? _entries[static_cast<size_t>(entry.previous)].next
                                           : level.first[ListOf(entry.x, entry.z)];
  before = entry.next;
}

// What moved away leaves cells behind that rays needn't cross.
void CellGrid::Measure(int index) {
  Level& level = _levels[index];
  level.changes = 0;
  level.reach = 0;
  bool any = false;
  for (int first : level.first) {
    for (int i = first; i != kNowhere; i = _entries[static_cast<size_t>(i)].next) {
      const Entry& entry = _entries[static_cast<size_t>(i)];
      level.reach = std::max({level.reach, (entry.max.x - entry.min.x) / 2, (entry.max.z - entry.min.z) / 2});
      if (!any) level.minX = level.maxX = entry.x, level.minZ = level.maxZ = entry.z;
      any = true;
      level.minX = std::min(level.minX, entry.x), level.maxX = std::max(level.maxX, entry.x);
      level.minZ = std::min(level.minZ, entry.z), level.maxZ = std::max(level.maxZ, entry.z);
    }
  }
}

}  // namespace engine
