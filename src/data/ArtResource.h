// From a number to the name of a picture, an effect, a model or a sound.
#pragma once

#include <string>

#include "data/KeyedTable.h"

struct ArtResource {
  int ID = 0;
  std::string Url;
  std::string Param;  // of a sound its volume, 0..1
  int Type = 0, SubType = 0;
  FIELDS(ID, Url, Param, Type, SubType)
};
class ArtResourceList : public KeyedTable<ArtResource, &ArtResource::ID> {};

// The name of that number; empty, with a log line, when there is none.
std::string ArtUrl(int id);
