#include "core/platform/store_page.h"

template struct RegisteredSettings<StorePage>;
