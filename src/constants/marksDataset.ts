/** Where marks go that no other dataset was chosen for. Users know it as their marks. */
export const marksDataset = 'Default_Tagging'
