#pragma once

class DIContainer;

// What descriptions of the user interface may name: types of components, and their methods.
void registerGuiTypes(DIContainer& container);
