/*
 * Registers the component, whose handlers do no more than raise events.
 */
#include "ui/widgets/pointer_event_trigger.h"

template struct Registered<PointerEventTrigger>;
