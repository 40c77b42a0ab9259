#pragma once
// The scene "people", for developers: everybody in a row for close looks, groups that do all that people can do, and
// some who walk up and down.

namespace people {

void RegisterScene();

} // namespace people
