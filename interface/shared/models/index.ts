export { changeAIConfig, readAIConfig, useAIConfig, withChatModel } from "./aiConfig";
export { discoveryProviders, listingOf, refreshModelLists } from "./modelLists";
export { chatModelOf, useChatModel } from "./useChatModel";
export { ModelPicker, type ModelPick } from "./ModelPicker";
