// A map as seen from above, drawn from its records: for those that have no picture.
#pragma once

#include <memory>

class Texture;
struct UserMap;

std::shared_ptr<Texture> DrawPlan(const UserMap& map);
